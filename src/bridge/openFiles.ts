import { ask } from './host.ts'

let count = 0

/** Only the host can put files into a file field. It finds the field under a global name. */
export async function openFiles(places: string[]): Promise<File[]> {
  const name = `__fileField${++count}`
  const field = Object.assign(document.createElement('input'), { type: 'file', multiple: true })
  Object.defineProperty(globalThis, name, { value: field, configurable: true })
  try {
    await ask('host:openFiles', name, places)
    return [...field.files!]
  } finally {
    Reflect.deleteProperty(globalThis, name)
  }
}
