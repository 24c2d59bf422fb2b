import { reasonOf, showFailure } from './showFailure.ts'

export const tellFileNotStored = (error: unknown) => showFailure('Upload file Fail', reasonOf(error))
