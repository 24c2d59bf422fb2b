import type { CreateBookReturnType } from '@share/moduleTypes/upload.ts'
import { path } from '@render/commonUtils/hostServices.ts'
import mmp from './mediaTypes.json'

/** The ending counts as it is written: "JPG" is none that the table knows. */
export const getContentType = (file: string) =>
  (mmp as Record<string, string | undefined>)[path.extname(file)] ?? 'application/octet-stream'

/** The signed form that stores one file. The storage reads it in this order, and wants the empty fields too. */
export function storageForm(
  filePath: string,
  content: Blob,
  grant: CreateBookReturnType,
  relativePath: string
) {
  const fields = {
    'Content-Type': getContentType(filePath),
    'Cache-Control': grant.cacheControl,
    success_action_redirect: grant.successActionRedirect,
    success_action_status: grant.successActionStatus,
    acl: grant.acl,
    'X-Amz-Signature': grant.signature,
    'X-Amz-Date': grant.date,
    'X-Amz-Credential': grant.credential,
    'X-Amz-Algorithm': grant.algorithm,
    policy: grant.policy,
    key: path.normalize(grant.uploadPrefix + relativePath).replaceAll('\\', '/')
  }
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) form.append(name, value)
  form.append('file', content, filePath)
  return form
}
