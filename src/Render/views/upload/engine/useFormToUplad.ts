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
  const body = storageForm(filePath, content, fileData, relativePath)
  const response = await fetch(`https:${fileData.uploadUrl}/`, { method: 'POST', body, signal })
  if (!response.ok) throw new Error(`The storage answered ${response.status} for ${relativePath}.`)
}
