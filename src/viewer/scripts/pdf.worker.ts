/**
 * pdf.worker.js: the PDF reader. The same file serves twice: a page loads it to draw, and starts it once more as the
 * worker that reads the PDF beside the page.
 */
import { PDF_READER_DATA, readerDataOptions } from '@share/tools/pdfReaderData.ts'
import { strFromU8, unzipSync } from 'fflate'
import { getDocument, PDFWorker } from 'pdfjs-dist/legacy/build/pdf.mjs'
import 'pdfjs-dist/legacy/build/pdf.worker.mjs'

/** Long side of a drawn page: enough for every zoom the viewer offers. */
const LONG_SIDE = 3000

/** Offline readers open books by file address, where `fetch` is refused and a file that was read has the status 0. */
const readFile = (address: string) =>
  new Promise<Uint8Array>((resolve, reject) => {
    const request = new XMLHttpRequest()
    request.open('GET', address)
    request.responseType = 'arraybuffer'
    request.onloadend = () => {
      const { status, response } = request
      if ((status === 200 || status === 0) && response?.byteLength) resolve(new Uint8Array(response))
      else reject(new Error(`${address} can't be loaded (${status}).`))
    }
    request.send()
  })

class PdfEngine {
  private readonly worker: PDFWorker
  private readonly readerData: ReturnType<typeof readerDataOptions>

  constructor(script: string) {
    this.worker = new PDFWorker({ port: new Worker(script) as never })
    this.readerData = readerDataOptions(() => readFile(script.replace(/[^/]*$/, PDF_READER_DATA)))
  }

  async draw(file: string, longSide = LONG_SIDE): Promise<HTMLCanvasElement> {
    const parts = Object.entries(unzipSync(await readFile(file)))
    const find = (ending: string) => parts.find(([name]) => name.toLowerCase().endsWith(ending))?.[1]
    const data = find('.pdf')
    if (!data) throw new Error(`${file} holds no PDF.`)
    const key = find('.txt')

    const task = getDocument({
      data,
      password: key && strFromU8(key).trim(),
      worker: this.worker,
      ...this.readerData,
      // Odd fonts draw all the same; warnings of them would fill the console.
      verbosity: 0
    })
    const page = await (await task.promise).getPage(1)
    const { width, height } = page.getViewport({ scale: 1 })
    const viewport = page.getViewport({ scale: longSide / Math.max(width, height) })
    const canvas = document.createElement('canvas')
    canvas.width = viewport.width
    canvas.height = viewport.height
    await page.render({ canvas, viewport }).promise
    await task.destroy()
    return canvas
  }
}

if (typeof window !== 'undefined') {
  let engine: PdfEngine | null = null
  window.pdfEngine = {
    draw: (file, script, longSide) => (engine ??= new PdfEngine(script)).draw(file, longSide)
  }
}
