import type { StorageForm } from './storageForm.ts'

/** The file comes last: the storage ignores what follows it. */
export function formBody({ fields, content, fileName }: StorageForm) {
  const body = new FormData()
  for (const [name, value] of Object.entries(fields)) body.append(name, value)
  body.append('file', content, fileName)
  return body
}
