import type { CreateBookReturnType } from '../moduleTypes/upload.ts'

/** What stands before the file in its form. The storage reads them in this order, and wants the empty ones too. */
export const storageFields = (grant: CreateBookReturnType, type: string, key: string) => ({
  'Content-Type': type,
  'Cache-Control': grant.cacheControl,
  success_action_redirect: grant.successActionRedirect,
  success_action_status: grant.successActionStatus,
  acl: grant.acl,
  'X-Amz-Signature': grant.signature,
  'X-Amz-Date': grant.date,
  'X-Amz-Credential': grant.credential,
  'X-Amz-Algorithm': grant.algorithm,
  policy: grant.policy,
  key
})
