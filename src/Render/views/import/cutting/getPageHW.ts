import type { PDFDocumentProxy } from 'pdfjs-dist'
import { toFileProtocolPath } from '@render/commonUtils/paths.ts'
import { getPDFProxy } from '../pdf/loadReader.ts'
import { isShouldCut, PDFPageWHClass } from './isShouldCut.ts'

/** Page 1 as a picture, one pixel a point. */
export interface FirstPagePicture {
  width: number
  height: number
  img: string
}

export async function firstPageSizes(pdf: PDFDocumentProxy) {
  const sizes: PDFPageWHClass[] = []
  for (let number = 1; number <= Math.min(2, pdf.numPages); number++) {
    const { width, height } = (await pdf.getPage(number)).getViewport({ scale: 1 })
    sizes.push(new PDFPageWHClass(width, height))
  }
  return sizes
}

/** Sizes of a PDF's first two pages, and the first as a picture when they are spreads: only then it is shown. */
export async function getPageHW(url: string, pdfPsw = '') {
  const open = await getPDFProxy()
  const pdf = await open(toFileProtocolPath(url), pdfPsw)
  try {
    const pageArry = await firstPageSizes(pdf)
    if (!isShouldCut(pageArry)) return { pageArry }

    const page = await pdf.getPage(1)
    const viewport = page.getViewport({ scale: 1 })
    const { width, height } = viewport
    const canvas = Object.assign(document.createElement('canvas'), {
      width: Math.floor(width),
      height: Math.floor(height)
    })
    await page.render({ canvas, viewport }).promise
    const firstImgData: FirstPagePicture = { width, height, img: canvas.toDataURL('image/png') }
    return { pageArry, firstImgData }
  } finally {
    await pdf.loadingTask.destroy()
  }
}
