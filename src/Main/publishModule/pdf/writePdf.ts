import { open } from 'node:fs/promises'
import type { Extent } from '@share/drawing/fitPage.ts'
import type { LinkArea } from './linkAreas.ts'
import type { Chapter } from './outline.ts'

interface Contents {
  size: Extent
  /** JPEG files, one a page. */
  pictures: string[]
  links: LinkArea[][]
  outline: Chapter[]
  /** What it throws ends the writing. */
  onProgress(part: 'pictures' | 'links', share: number): void
}

/** Each picture is on the disk before the next is read, so that a long book needs no more memory than a short one. */
export async function writePdf(file: string, { size, pictures, links, outline, onProgress }: Contents) {
  const { default: PDFDocument } = await import('pdfkit')
  const doc = new PDFDocument({
    pdfVersion: '1.7',
    autoFirstPage: false,
    bufferPages: true,
    size: [size.width, size.height]
  })
  const output = await open(file, 'w')
  const flush = async () => {
    for (let bytes = doc.read(); bytes; bytes = doc.read()) await output.appendFile(bytes)
  }
  try {
    for (const [index, picture] of pictures.entries()) {
      onProgress('pictures', index / pictures.length)
      doc.addPage().image(picture, 0, 0, size)
      await flush()
    }
    for (const [index, areas] of links.slice(0, pictures.length).entries()) {
      onProgress('links', index / links.length)
      doc.switchToPage(index)
      for (const { x, y, width, height, url } of areas) doc.link(x, y, width, height, url)
    }
    for (const { title, page, sections } of outline) {
      const chapter = doc.outline.addItem(title, leadingTo(page))
      for (const section of sections) chapter.addItem(section.title, leadingTo(section.page))
    }
    doc.end()
    for await (const bytes of doc) await output.appendFile(bytes)
  } finally {
    await output.close()
  }
}

const leadingTo = (page: number) => ({ expanded: false, fit: true, pageNumber: page - 1 })
