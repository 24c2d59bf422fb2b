/** Where the live preview and phones in the same network reach the working book. */
export interface NetworkInfo {
  /** Empty when the machine has no address besides its own loopback. */
  ip: string
  host: string
  port: number
}
