import fs from 'node:fs/promises'
import path from 'node:path'
import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { DEFAULT_HTML_FILENAME, type Book2HTMLOptsClass } from '@share/moduleTypes/publish.ts'
import { writePublishedConfig } from '../bookFiles/index.ts'
import { ProjectDirectory } from '../bookSkeleton/index.ts'
import { zipFolder } from '../utils/index.ts'
import { createBook } from './createBook.ts'
import { createTextHTML } from './createTextHTML.ts'
import { earlierPublication } from './earlierPublication.ts'
import { lowerCaseFileNames } from './lowerCaseFileNames.ts'
import { PublishTaskBase } from './PublishTaskBase.ts'

const FAILURES = {
  publish: { status: '-1', message: 'HTML: FAIL TO PUBLISH HTML!' },
  copy: { status: '-2', message: 'HTML: FAIL TO COPY PROJECT DIR!' },
  textPages: { status: '-3', message: 'HTML: FAIL TO CREATE SEARCH HTML!' },
  zip: { status: '-4', message: 'HTML: FAIL TO COMPRESS HTML!' }
}

/** Publishes the book as a web folder. A cancel or a failure leaves the target as it was. */
export class HTMLTask extends PublishTaskBase {
  readonly taskType = 'html'
  protected readonly generalFailure = FAILURES.publish

  constructor(
    fromDir: string,
    toDir: string,
    readonly outputInfo: Book2HTMLOptsClass
  ) {
    super(fromDir, toDir)
  }

  protected async publish() {
    await this.deliver(
      this.toPath,
      (aside) => this.build(aside),
      () => earlierPublication(this.toPath)
    )
    this.endPath = path.join(this.toPath, path.basename(this.endPath))
  }

  private async build(bookDir: string) {
    const { configData, filename, isLowercase, isOutputZip } = this.outputInfo
    const isWithTextPages = this.outputInfo.isAllowSearch && this.outputInfo.isCreateHtmlText
    const copied = isOutputZip ? 50 : 80

    this.checkCancelled()
    this.updateProgress(20)

    await this.copyBook(configData, bookDir, isWithTextPages, copied)
    this.checkCancelled()
    this.updateProgress(copied + 5)

    if (isLowercase) await this.toLowercaseResource(bookDir)
    if (isWithTextPages) {
      await this.generateTextHTML(bookDir)
      this.updateProgress(copied + 10)
    }
    this.checkCancelled()

    if (isOutputZip)
      this.endPath = await this.compressToZip(bookDir, `${filename || DEFAULT_HTML_FILENAME}.zip`)
  }

  private async copyBook(book: BookConfigProto, toDir: string, isWithTextPages: boolean, max: number) {
    try {
      const created = await createBook({
        book,
        formDir: this.formDir,
        toDir,
        replaces: this.toPath,
        // The page links to the text pages exactly when there are some.
        outputInfo: { ...this.outputInfo, isCreateHtmlText: isWithTextPages },
        beat: () => {
          this.checkCancelled()
          this.throttleUpdateProgress(max, 2)
        }
      })
      this.endPath = created.htmlPath
      this.endBook = created.book
    } catch (error) {
      this.handleError(FAILURES.copy.status, FAILURES.copy.message, error as Error)
    }
  }

  private async toLowercaseResource(outputDir: string) {
    const lowered = await lowerCaseFileNames(outputDir, this.endBook)
    this.endBook = lowered.book
    this.endPath = path.join(outputDir, lowered.nameOf(path.basename(this.endPath)))
    // The book's own record is encoded in config.js, where a search for names finds nothing.
    await writePublishedConfig(this.endBook, new ProjectDirectory(outputDir))
  }

  private async generateTextHTML(outputDir: string) {
    try {
      await createTextHTML(
        { book: this.endBook },
        new ProjectDirectory(outputDir),
        path.basename(this.endPath)
      )
    } catch (error) {
      this.handleError(FAILURES.textPages.status, FAILURES.textPages.message, error as Error)
    }
  }

  private async compressToZip(outputDir: string, filename: string): Promise<string> {
    // It grows beside the book, which would otherwise hold it.
    const [growing, zipPath] = [`${outputDir}.zip`, path.join(outputDir, filename)]
    try {
      await zipFolder(outputDir, growing, () => {
        this.checkCancelled()
        this.throttleUpdateProgress(99, 5)
      })
      await fs.rename(growing, zipPath)
      return zipPath
    } catch (error) {
      this.handleError(FAILURES.zip.status, FAILURES.zip.message, error as Error)
    }
  }
}
