import { FinalConfigClass } from '@share/book/FinalConfigClass.ts'
import { store } from '@render/store/index.ts'

/** Adds the book as it stands, with its password data. */
export const assignPublishBookData = <Params extends object>(params: Params) => ({
  ...params,
  configData: JSON.parse(JSON.stringify(new FinalConfigClass(store, true))) as FinalConfigClass
})
