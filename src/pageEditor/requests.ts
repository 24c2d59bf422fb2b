/** What the editor asks of the program around it. */
import type {
  EditorEndpoint,
  EditorPageMessage,
  EditorSaveReply,
  EditorSaveRequest,
  EditorUpload,
  SaveThumbResult
} from '@share/moduleTypes/editor.ts'

export const tellWindow = (message: EditorPageMessage) => parent.postMessage(message, '*')

async function ask(address: string, options: RequestInit): Promise<string> {
  const reply = await fetch(address, options)
  if (!reply.ok) throw new Error(`${address}: ${reply.status}`)
  return reply.text()
}

const post = async <Reply>(name: EditorEndpoint, body: BodyInit): Promise<Reply> =>
  JSON.parse(await ask(`api/${name}`, { method: 'POST', body }))

export const fetchDataFile = () => ask('files/config.js', { cache: 'no-store' })

/** Puts a file into the book and gives its address. The browser streams a picked file from the disk, however large. */
export async function upload(file: File): Promise<string> {
  const form = new FormData()
  // Web servers tell the kind of a file by its ending in lower case.
  form.append('file', file, file.name.toLowerCase())
  const { status, filePath, msg } = await post<EditorUpload>('editor-upload.php', form)
  if (status !== 1) throw new Error(msg)
  return filePath
}

export async function sendThumb(base64: string): Promise<string> {
  const { data, msg } = await post<SaveThumbResult>('save-thumb', JSON.stringify({ base64 }))
  if (!data.path) throw new Error(msg)
  return data.path
}

export const sendSave = (request: EditorSaveRequest) =>
  post<EditorSaveReply>('update-draft-config-online.php', JSON.stringify(request))
