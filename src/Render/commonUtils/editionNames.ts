import { editionWord } from '@share/tools/env'

const DOCUMENT_FOLDERS = {
  base: 'Folionix Files',
  pro: 'Folionix Pro Files',
  corp: 'Folionix Corp Files'
}

/** The edition's folder in the user's documents. */
export const docDirPath = (salt?: string) => DOCUMENT_FOLDERS[editionWord(salt)]

/** The ending of the edition's demo project. */
export const getDemoExtName = (salt?: string) => editionWord(salt)
