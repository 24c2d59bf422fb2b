import type { PdfFile } from '../pdfium/PdfFile.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import { drawSheet } from '../jobs/drawSheet.ts'
import { readLinks } from '../jobs/readLinks.ts'
import { readTexts } from '../jobs/readTexts.ts'
import { splitOff } from '../jobs/splitOff.ts'
import type { Sheet } from './sheets.ts'

/**
 * What can be done with a sheet. The page is open only until the job first waits for something; null stands for one
 * that is damaged beyond reading.
 */
export type Job<Options, Result> = (
  page: PdfPage | null,
  sheet: Sheet,
  options: Options,
  file: PdfFile
) => Result | Promise<Result>

export const JOBS = { drawSheet, readLinks, readTexts, splitOff }

export type JobName = keyof typeof JOBS
export type JobOptions<Name extends JobName> = Parameters<(typeof JOBS)[Name]>[2]
export type JobResult<Name extends JobName> = Awaited<ReturnType<(typeof JOBS)[Name]>>

export interface PdfSource {
  pdf: string
  password: string
  /** How many pages may be in work at once; by default one a core. */
  threads?: number
}

export interface Work<Name extends JobName = JobName> {
  job: Name
  options: JobOptions<Name>
  source: PdfSource
}
