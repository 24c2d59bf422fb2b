import { mostCut } from './mostCut.ts'
import { printStandar } from './printSizes.ts'

/** The size of a PDF page as it is shown, in points. */
export class PDFPageWHClass {
  constructor(
    public w: number,
    public h: number
  ) {}
}

const SEEN_OFTEN = 50
const POINTS_PER_INCH = 72
const CENTIMETRES_PER_INCH = 2.54

const known = printStandar.sizes.filter(({ name }) => !printStandar.ignore.includes(name))

/** Whether page 1 looks like a spread: two halves of a usual page size, and page 2 shaped like it. */
export function isShouldCut(pagesWH: PDFPageWHClass[]): boolean {
  const [{ w, h }] = pagesWH
  if (w < h || pagesWH.some((page) => Math.abs(w / h - page.w / page.h) > 0.1)) return false

  const half = w / 2 / h
  // Half a centimetre, as a share of the half page's width.
  const tolerance = 0.5 / ((w / 2 / POINTS_PER_INCH) * CENTIMETRES_PER_INCH)
  return (
    known.some((size) => Math.abs(half - size.w / size.h) < Math.min(0.005, tolerance)) ||
    Object.entries(mostCut).some(
      ([ratio, count]) => count > SEEN_OFTEN && Math.abs(half - Number(ratio)) < 0.0001
    )
  )
}
