import { writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { Extent } from '@share/drawing/fitPage.ts'
import { toFileProtocolPath } from '@share/misc/addresses.ts'
import type { PDFOutputInfo } from '@share/moduleTypes/publish.ts'
import { createFolderStructure, createTempDir, ProjectDirectory } from '../../bookSkeleton/index.ts'
import {
  CaptureWindow,
  copyEditorPage,
  editorCatalog,
  initEditorConfig,
  type OpenOffscreen
} from '../../editorFolder/index.ts'
import { logger } from '../../logger/index.ts'
import { FsUtils } from '../../utils/index.ts'
import { PublishTaskBase } from '../PublishTaskBase.ts'
import { getLink } from './linkAreas.ts'
import { outlineOf } from './outline.ts'
import { writePdf } from './writePdf.ts'

const ERROR_PUBLISH_PDF_MSG = { general: 'PDF: FAIL TO PUBLISH PDF!', load: 'PDF: FAIL TO LOAD HTML!' }

const READY_WITHIN_MS = 20_000

/** Books with pages in high-definition text count their size in points: so few pixels would blur the text. */
const SHARP_LONG_SIDE = 2000

/** Makes a PDF of one picture a page, as the page editor draws it, with the book's web links and its contents. */
export class PDFTask extends PublishTaskBase {
  readonly taskType = 'pdf'
  protected readonly generalFailure = { status: '', message: ERROR_PUBLISH_PDF_MSG.general }
  protected override readonly statusAtStart = 'prepare'
  private readonly book: ProjectDirectory
  private readonly isHd: boolean
  /** Of the PDF's pages, in its own units. */
  private readonly size: Extent
  /** Of their pictures. */
  private readonly pixels: Extent
  private readonly editorWin: CaptureWindow

  constructor(
    formDir: string,
    private readonly outputInfo: PDFOutputInfo,
    openOffscreen: OpenOffscreen
  ) {
    super(formDir, outputInfo.wholePath)
    this.book = new ProjectDirectory(formDir)
    this.isHd = outputInfo.quality === 'hd'
    const ratio = this.isHd ? 1 : 0.5
    this.size = {
      width: Math.round(outputInfo.bookWidth * ratio),
      height: Math.round(outputInfo.bookHeight * ratio)
    }
    const hasTextPages = outputInfo.configData.leafcast_pages.some(({ n }) => n?.endsWith('.zip'))
    const density = hasTextPages
      ? Math.ceil(SHARP_LONG_SIDE / Math.max(outputInfo.bookWidth, outputInfo.bookHeight))
      : 1
    this.pixels = { width: this.size.width * density, height: this.size.height * density }
    // A book without a size fails at the start; its window must open all the same, to be closed then.
    this.editorWin = new CaptureWindow(openOffscreen, this.pixels.width || 1, this.pixels.height || 1)
  }

  override async cancel() {
    await super.cancel()
    await this.editorWin.close(new Error('cancel'))
  }

  override release() {
    void this.cancel()
  }

  protected async publish() {
    const captures = await this.openPages()
      .then(() => this.capturePages())
      .finally(() => this.editorWin.close())
    await this.deliver(path.dirname(this.toPath), (aside) =>
      this.images2PDF(captures, path.join(aside, path.basename(this.toPath)))
    )
    this.endPath = this.toPath
  }

  /** Resolves when the editor has laid out the pages. */
  private async openPages() {
    const { editorWin, pixels } = this
    if (!(pixels.width > 0 && pixels.height > 0)) throw new Error('The book has no page size.')
    const overTime = new Error('The pages were not ready in time.')
    const timer = setTimeout(() => editorWin.close(overTime), READY_WITHIN_MS)
    try {
      this.tempDir = await createTempDir()
      const page = toFileProtocolPath(await this.beforeStart())
      this.updateProgress(20)
      await editorWin
        .load(`${page}?preview=true&pageWidth=${pixels.width}&pageHeight=${pixels.height}`, (error) =>
          logger.error(error.message)
        )
        .catch((error) =>
          this.handleError('', ERROR_PUBLISH_PDF_MSG[error === overTime ? 'general' : 'load'], error)
        )
      this.updateProgress(26)
      await editorWin.run(`window.bookConfig = ${JSON.stringify(this.outputInfo.configData)}, null`)
      this.checkCancelled()
      this.status = 'publishing'
      await editorWin.whenReady()
    } finally {
      clearTimeout(timer)
    }
  }

  private async beforeStart(): Promise<string> {
    const { book } = this
    if (!(await FsUtils.ISEXIS_FILE(book.FILES_EDITOR_CONFIG_FILE))) {
      await createFolderStructure(book.FILES_EDITOR_DIR, editorCatalog)
      await initEditorConfig(this.outputInfo.configData, false)
    }
    this.checkCancelled()
    await copyEditorPage(book)
    return book.FILES_EDITOR_INDEX_HTML_FILE
  }

  /** Gives the pictures' files in page order. */
  private async capturePages(): Promise<string[]> {
    const { editorWin, pixels } = this
    this.updateProgress(30)
    const count = await editorWin.run<number>(`document.querySelectorAll('.item-panel').length`)
    if (!count) throw new Error('The book has no pages.')
    const captures: string[] = []
    for (let index = 0; index < count; index++) {
      const failure = await editorWin.run<string | undefined>(
        `document.querySelectorAll('.item-panel')[${index}].scrollIntoView(), drawPanel(${index}).catch((error) => error.message)`
      )
      if (failure) throw new Error(`Page ${index + 1}: ${failure}`)
      const picture = await editorWin.capture(pixels.width, pixels.height)
      if (!picture.length) throw new Error(`The picture of page ${index + 1} is empty.`)
      captures.push(path.join(this.tempDir, `${index}.jpg`))
      await writeFile(captures[index], picture)
      this.updateProgress(50 + Math.round((100 * index) / count) / 20)
    }
    return captures
  }

  private async images2PDF(captures: string[], file: string) {
    await writePdf(file, {
      size: this.size,
      pictures: captures,
      links: this.isHd ? await getLink(this.book, this.size) : [],
      outline: outlineOf(this.outputInfo.configData.ols ?? [], captures.length),
      onProgress: (part, share) => {
        this.checkCancelled()
        this.updateProgress(Math.round(10 * share) + (part === 'pictures' ? 70 : 80))
      }
    })
  }
}
