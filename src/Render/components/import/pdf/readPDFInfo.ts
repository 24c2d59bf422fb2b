import { toFileProtocolPath } from '../../../commonUtils/paths'
import { getPDFProxy } from './loadReader'

/** The reader's code for a PDF that can't be opened without its password. */
export const NEEDS_PASSWORD = 1

export interface PDFInfo {
  pageLength: number
  isError: boolean
  errCode?: number
  errMsg?: string
}

/** Counts a PDF's pages; 0 when it can't be opened, with the reason. */
export async function readPDFInfo(path: string): Promise<PDFInfo> {
  try {
    const open = await getPDFProxy()
    const pdf = await open(toFileProtocolPath(path))
    const pageLength = pdf.numPages
    await pdf.loadingTask.destroy()
    return { pageLength, isError: false }
  } catch (error) {
    const { code, message } = error as { code?: number; message: string }
    return { pageLength: 0, isError: true, errCode: code, errMsg: message }
  }
}
