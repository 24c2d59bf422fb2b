import { fork } from 'node:child_process'
import { availableParallelism } from 'node:os'
import { parentPort, Worker, workerData } from 'node:worker_threads'
import { PDFCallBack } from '@share/moduleTypes/pdfCallBack.ts'
import { ConvertError } from '../convertError.ts'
import { type FontLine, openFontLine, useFontLine } from '../pdfium/matchFont.ts'
import { compilePdfium } from '../pdfium/pdfium.ts'
import { type JobName, type JobOptions, type JobResult, JOBS, type PdfSource, type Work } from './jobs.ts'
import { SHARE_MARK, type Sheet } from './sheets.ts'
import { type ThreadData, workThrough } from './workThrough.ts'

/** Threads share the compiled library, but each keeps large pictures: more of them in one process pass 1 GB. */
const THREADS_A_PROCESS = 4
/** Fewer sheets are done before another thread has started. */
const SHEETS_A_THREAD = 3
/**
 * Reading and splitting mostly take less time than threads take to get going. So one begins alone, and after its first
 * second of work hands over to all cores when more than so many seconds are left.
 */
const MOST_SECONDS_ALONE = 3

interface Share {
  work: Work
  sheets: Sheet[]
  threads: number
}

/** Processes can't send a bare nothing, which is what some jobs give. */
interface Message {
  result?: unknown
}

/** Has a job done on every sheet, on all cores. Results come in the order in which they are finished. */
export async function shareOut<Name extends JobName>(
  job: Name,
  options: JobOptions<Name>,
  { pdf, password, threads: mostThreads = Infinity }: PdfSource,
  allSheets: Sheet[],
  onResult: (result: JobResult<Name>) => void
) {
  const work: Work<Name> = { job, options, source: { pdf, password } }
  const receive = (result: unknown) => onResult(result as JobResult<Name>)
  const sheets = job === 'drawSheet' ? allSheets : await beginAlone(work, allSheets, receive)
  if (!sheets.length) return
  const threads = Math.min(mostThreads, availableParallelism(), Math.ceil(sheets.length / SHEETS_A_THREAD))
  const processes = Math.ceil(threads / THREADS_A_PROCESS)
  const shares = Array.from({ length: processes }, (_, process) => ({
    work,
    sheets: sheets.filter((_, index) => index % processes === process),
    threads: Math.ceil(threads / processes)
  }))
  const [own, ...others] = shares
  await Promise.all([doShare(own, receive), ...others.map((share) => delegate(share, receive))])
}

/** Gives the sheets that are left to all cores. */
async function beginAlone(work: Work, sheets: Sheet[], onResult: (result: unknown) => void) {
  const next = new SharedArrayBuffer(4)
  const start = process.threadCpuUsage()
  let done = 0
  await workThrough({ work, sheets, code: await compilePdfium(), next }, (result) => {
    onResult(result)
    const seconds = process.threadCpuUsage(start).user / 1e6
    const secondsLeft = (seconds / ++done) * (sheets.length - done)
    if (seconds > 1 && secondsLeft > MOST_SECONDS_ALONE) new Int32Array(next)[0] = sheets.length
  })
  return sheets.slice(done)
}

async function doShare({ work, sheets, threads }: Share, onResult: (result: unknown) => void) {
  const data: ThreadData = { work, sheets, code: await compilePdfium(), next: new SharedArrayBuffer(4) }
  if (threads === 1) return workThrough(data, onResult)
  // Threads that come and go need the libraries of the job to stay loaded.
  await JOBS[work.job]()
  const runThread = () =>
    new Promise<void>((resolve, reject) => {
      const fontLine = openFontLine()
      const thread = new Worker(__filename, { workerData: { data, fontLine }, transferList: [fontLine.port] })
      thread
        .on('message', onResult)
        .on('error', reject)
        .on('exit', () => resolve())
    })
  await Promise.all(Array.from({ length: threads }, runThread))
}

const delegate = (share: Share, onResult: (result: unknown) => void) =>
  new Promise<void>((resolve, reject) => {
    const helper = fork(__filename, [SHARE_MARK], { serialization: 'advanced' })
    helper.on('message', ({ result }: Message) => onResult(result)).on('error', reject)
    helper.on('exit', (code) =>
      code === 0
        ? resolve()
        : reject(new ConvertError(PDFCallBack.cpdfOther, 'A part of the pages was not converted.'))
    )
    helper.send(share)
  })

/** One of the threads. */
export function serveThread() {
  const { data, fontLine } = workerData as { data: ThreadData; fontLine: FontLine }
  useFontLine(fontLine)
  return workThrough(data, (result) => parentPort!.postMessage(result))
}

/** The other end: takes its share, and ends with its parent. */
export function serveShare() {
  process.on('disconnect', () => process.exit(1))
  process.once('message', async (share: Share) => {
    const sent: Promise<void>[] = []
    const send = (result: unknown) =>
      sent.push(
        new Promise((resolve) => process.send!({ result } satisfies Message, undefined, {}, () => resolve()))
      )
    try {
      await doShare(share, send)
      await Promise.all(sent)
      process.exit(0)
    } catch (error) {
      process.stderr.write(`${error}\n`)
      process.exit(1)
    }
  })
}
