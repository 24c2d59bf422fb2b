import type { CreateBookReturnType } from '@share/moduleTypes/upload.ts'
import { storageForm } from './storageForm.ts'

/** Posts one file to the storage, which never sees the account's token. */
export async function useFormToUplad(
  filePath: string,
  content: Blob,
  fileData: CreateBookReturnType,
  relativePath: string,
  signal: AbortSignal
) {
  const form = storageForm(filePath, content, fileData, relativePath)
  const status = await post(`https:${fileData.uploadUrl}/`, form, signal)
  if (!status) throw new Error(`${relativePath} did not reach the storage.`)
  if (status < 200 || status > 299) throw new Error(`The storage answered ${status} for ${relativePath}.`)
}

/** Gives the reply's status, or 0 without a reply. With `fetch` a book's thousands of posts take a third more work. */
function post(address: string, form: FormData, signal: AbortSignal) {
  const request = new XMLHttpRequest()
  const abort = () => request.abort()
  signal.addEventListener('abort', abort)
  return new Promise<number>((resolve) => {
    request.onloadend = () => resolve(request.status)
    request.open('POST', address)
    request.send(form)
  }).finally(() => signal.removeEventListener('abort', abort))
}
