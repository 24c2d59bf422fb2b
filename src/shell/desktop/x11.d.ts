/** What we use of the package, which has no types. */
declare module 'x11' {
  type Callback<T> = (error: Error | null, result: T) => void

  interface Client {
    InternAtom(onlyIfExists: boolean, name: string, callback: Callback<number>): void
    GetProperty(
      remove: 0 | 1,
      window: number,
      name: number,
      type: number,
      offset: number,
      length: number,
      callback: Callback<{ data: Buffer }>
    ): void
    ChangeWindowAttributes(window: number, values: { eventMask: number }): void
    ChangeProperty(mode: 0, window: number, name: number, type: number, bits: 8 | 16 | 32, data: Buffer): void
    close(): void
    on(event: 'error', listener: (error: Error) => void): void
    on(event: 'event', listener: (event: { name: string }) => void): void
  }

  export const eventMask: { PropertyChange: number; StructureNotify: number }

  export function createClient(
    options: { display?: string },
    callback: Callback<{ client: Client; screen: { root: number }[] }>
  ): Client
}
