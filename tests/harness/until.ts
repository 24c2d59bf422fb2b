import { setTimeout as sleep } from 'node:timers/promises'

/** Waits for something that another process does. `what` says in the failure what did not come. */
export async function until<T>(
  what: string,
  look: () => Promise<T | undefined | false> | T | undefined | false
) {
  const end = Date.now() + 60_000
  while (Date.now() < end) {
    const found = await look()
    if (found) return found
    await sleep(25)
  }
  throw new Error(`Waited in vain: ${what}.`)
}
