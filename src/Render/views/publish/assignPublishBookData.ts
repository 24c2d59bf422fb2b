import { outgoingBook } from '@render/commands/output/outgoingBook.ts'

/** Adds the book as it stands, with its password data. */
export const assignPublishBookData = <Params extends object>(params: Params) => ({
  ...params,
  configData: outgoingBook()
})
