/** What the editor asks of the program around it. */
import type {
  EditorEndpoint,
  EditorPageMessage,
  EditorSaveReply,
  EditorSaveRequest,
  EditorUpload,
  PickRequest,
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

/** Puts a file into the book and gives its address. */
export function upload(file: File): Promise<string> {
  const form = new FormData()
  form.append('file', file)
  return stored('editor-upload.php', form)
}

/** Whether the user has chosen a file in the system's own file window. */
export const pickFile = (request: PickRequest) =>
  post<{ isPicked: boolean }>('pick-file', JSON.stringify(request)).then(({ isPicked }) => isPicked)

/** Puts the chosen file into the book and gives its address. */
export const addPickedFile = () => stored('add-picked-file', '')

async function stored(name: EditorEndpoint, body: BodyInit): Promise<string> {
  const { status, filePath, msg } = await post<EditorUpload>(name, body)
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
