import type { PdfFile } from '../pdfium/PdfFile.ts'
import type { PdfPage } from '../pdfium/PdfPage.ts'
import type { PdfSource } from '../PdfSource.ts'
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

/** Loaded when wanted: the libraries behind the pictures take longer to load than many a text to read. */
export const JOBS = {
  drawSheet: async () => (await import('../jobs/drawSheet.ts')).drawSheet,
  readLinks: async () => (await import('../jobs/readLinks.ts')).readLinks,
  readTexts: async () => (await import('../jobs/readTexts.ts')).readTexts,
  splitOff: async () => (await import('../jobs/splitOff.ts')).splitOff
}

export type JobName = keyof typeof JOBS
type JobOf<Name extends JobName> = Awaited<ReturnType<(typeof JOBS)[Name]>>
export type JobOptions<Name extends JobName> = Parameters<JobOf<Name>>[2]
export type JobResult<Name extends JobName> = Awaited<ReturnType<JobOf<Name>>>

export interface Work<Name extends JobName = JobName> {
  job: Name
  options: JobOptions<Name>
  source: PdfSource
}
