import { ask } from './host.ts'

/**
 * The browser tells a file's real place to the host only, and only while the page waits. So an event that brings
 * files is held, the places are fetched, and the event goes out again with the same files.
 */
const places = new WeakMap<File, string>()
const released = new WeakSet<Event>()

/** The host reads the held files from here. */
const HELD = '__pickedFiles'

export const getFilePath = (file: File) => ({ path: places.get(file) ?? '' })

export function watchPickedFiles() {
  window.addEventListener('drop', (event) => hold(event, event.dataTransfer?.files, dropAgain), true)
  window.addEventListener(
    'change',
    (event) => {
      const input = event.target
      if (input instanceof HTMLInputElement && input.type === 'file') hold(event, input.files, changeAgain)
    },
    true
  )
}

async function hold<E extends Event>(
  event: E,
  list: FileList | null | undefined,
  again: (event: E, files: File[]) => Event
) {
  if (released.has(event) || !list?.length) return
  event.preventDefault()
  event.stopImmediatePropagation()
  const route = event.composedPath()
  const files = [...list]
  const copy = again(event, files)
  released.add(copy)
  await learnPlaces(files)
  // The page may have drawn itself anew meanwhile, without the element that was hit.
  route.find((place) => !(place instanceof Node) || place.isConnected)?.dispatchEvent(copy)
}

let last: Promise<unknown> = Promise.resolve()

/** One event after the other: they share the place where the host looks. */
function learnPlaces(files: File[]) {
  last = last.then(async () => {
    Object.defineProperty(globalThis, HELD, { value: files, configurable: true })
    const found = await ask('host:pickedFiles', HELD, files.length).catch(() => [])
    Reflect.deleteProperty(globalThis, HELD)
    files.forEach((file, index) => places.set(file, found[index] ?? ''))
  })
  return last
}

function dropAgain(event: DragEvent, files: File[]) {
  const dataTransfer = new DataTransfer()
  for (const file of files) dataTransfer.items.add(file)
  const { clientX, clientY, screenX, screenY, ctrlKey, shiftKey, altKey, metaKey } = event
  return new DragEvent('drop', {
    ...{ bubbles: true, cancelable: true, composed: true, dataTransfer },
    ...{ clientX, clientY, screenX, screenY, ctrlKey, shiftKey, altKey, metaKey }
  })
}

const changeAgain = () => new Event('change', { bubbles: true })
