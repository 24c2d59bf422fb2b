import type { CreateBookReturnType } from '@share/moduleTypes/upload.ts'
import { NO_SPACE, SERVICE_IS_FULL } from '@share/online/serviceReplies.ts'
import { postForm } from './postForm.ts'
import { storageForm } from './storageForm.ts'

/** Posts one file to the storage, which never sees the account's token. */
export async function useFormToUplad(
  filePath: string,
  content: Blob,
  fileData: CreateBookReturnType,
  relativePath: string,
  signal: AbortSignal
) {
  const status = await postForm(storageForm(filePath, content, fileData, relativePath), signal)
  if (!status) throw new Error(`${relativePath} did not reach the storage.`)
  if (status >= 200 && status <= 299) return
  const cause = status === NO_SPACE ? SERVICE_IS_FULL : undefined
  throw new Error(`The storage answered ${status} for ${relativePath}.`, { cause })
}
