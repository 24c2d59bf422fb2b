import { fs } from '@render/commonUtils/hostServices.ts'
import { inWorkingBook } from '@render/commonUtils/paths.ts'
import { store } from '@render/store/index.ts'

/** Where the open book's own PDF lies; nothing when it has none, or has lost it. */
export async function findBookPdf(): Promise<string | undefined> {
  const pdf = inWorkingBook(store.Main.otherBookConfigs.mainPDF ?? '')
  return pdf && (await fs.pathExists(pdf)) ? pdf : undefined
}
