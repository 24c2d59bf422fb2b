/** Takes the window manager's frame off a window: our pages draw their own title bar. */
import { setTimeout as sleep } from 'node:timers/promises'
import { createClient, type Client } from 'x11'

/** "Only the decorations are set", and there are none. */
const NO_DECORATIONS = Uint32Array.of(2, 0, 0, 0, 0)
const ANY_TYPE = 0
const ALL = 1 << 16

/** A busy window manager needs its time to list a new window. */
const TRIES = 500
const PAUSE = 20

/**
 * Says whether the window has lost its frame. `mark` is a part of its class. Without an X server (on a Mac, or where
 * the browser speaks to the compositor itself) windows keep their frames.
 */
export async function removeFrame(mark: string): Promise<boolean> {
  if (process.platform !== 'linux' || !process.env.DISPLAY) return false
  try {
    const { client, root } = await connect()
    try {
      return await removeFrameOf(mark, client, root)
    } finally {
      client.close()
    }
  } catch {
    return false
  }
}

async function removeFrameOf(mark: string, client: Client, root: number) {
  const atom = (name: string) => promise<number>((done) => client.InternAtom(false, name, done))
  const property = async (window: number, name: string) => {
    const id = await atom(name)
    return promise<{ data: Buffer }>((done) => client.GetProperty(0, window, id, ANY_TYPE, 0, ALL, done))
  }
  const manager = await property(root, '_NET_SUPPORTING_WM_CHECK')
  // Nobody draws frames.
  if (!manager.data.length) return true
  const hints = await atom('_MOTIF_WM_HINTS')
  for (let tries = 0; tries < TRIES; tries++) {
    const { data } = await property(root, '_NET_CLIENT_LIST')
    for (let offset = 0; offset < data.length; offset += 4) {
      const window = data.readUInt32LE(offset)
      // Another program may close its window meanwhile.
      const windowClass = await property(window, 'WM_CLASS').catch(() => undefined)
      if (!windowClass?.data.includes(mark)) continue
      client.ChangeProperty(0, window, hints, hints, 32, Buffer.from(NO_DECORATIONS.buffer))
      // Answers come in order: this one means that the change has arrived.
      await atom('_MOTIF_WM_HINTS')
      return true
    }
    await sleep(PAUSE)
  }
  return false
}

function connect() {
  return new Promise<{ client: Client; root: number }>((resolve, reject) => {
    const client = createClient({}, (error, display) => {
      if (error) reject(error)
      else resolve({ client: display.client, root: display.screen[0].root })
    })
    client.on('error', reject)
  })
}

const promise = <T>(ask: (done: (error: Error | null, result: T) => void) => void) =>
  new Promise<T>((resolve, reject) => ask((error, result) => (error ? reject(error) : resolve(result))))
