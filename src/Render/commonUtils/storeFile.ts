import { askMain } from './askMain.ts'
import { comingFile } from './comingFiles.ts'

/** Copies a file of the user's into the working book. Fails with the reason. */
export const storeFile = (filePath: string, isVoice = false) =>
  comingFile(askMain('store-file', { filePath, isVoice }))

/** The kind of a file, told from its content where that is possible. */
export async function readFileSuffix(filePath: string): Promise<string> {
  const { suffix } = await askMain('get-file-suffix', { filePath })
  return suffix
}
