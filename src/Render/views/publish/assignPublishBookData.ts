import { FinalConfigClass } from '@share/book/FinalConfigClass.ts'
import { plainCopy } from '@share/tools/plainCopy.ts'
import { store } from '@render/store/index.ts'

/** Adds the book as it stands, with its password data. */
export const assignPublishBookData = <Params extends object>(params: Params) => ({
  ...params,
  configData: plainCopy(new FinalConfigClass(store, true))
})
