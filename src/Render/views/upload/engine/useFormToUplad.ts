import type { CreateBookReturnType } from '@share/moduleTypes/upload.ts'
import { fs } from '@render/commonUtils/hostServices.ts'
import { toFileProtocolPath } from '@render/commonUtils/paths.ts'
import { storageForm } from './storageForm.ts'

/** The built window reads the file itself, past the main process; a page from the development server may not. */
async function readWhole(file: string, signal: AbortSignal) {
  if (APP_IS_DEV) return new Blob([(await fs.readFile(file)) as Uint8Array<ArrayBuffer>])
  return (await fetch(toFileProtocolPath(file), { signal })).blob()
}

/** Posts one file to the storage, which never sees the account's token. */
export async function useFormToUplad(
  filePath: string,
  fileData: CreateBookReturnType,
  relativePath: string,
  signal: AbortSignal
) {
  const body = storageForm(filePath, await readWhole(filePath, signal), fileData, relativePath)
  const response = await fetch(`https:${fileData.uploadUrl}/`, { method: 'POST', body, signal })
  if (!response.ok) throw new Error(`The storage answered ${response.status} for ${relativePath}.`)
}
