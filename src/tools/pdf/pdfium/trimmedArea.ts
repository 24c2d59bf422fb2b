import { type Box, WHOLE_PAGE } from '../pageLayout.ts'
import type { PdfFile } from './PdfFile.ts'
import { readFloats } from './pdfium.ts'

const CROP_BOX = 1
const TRIM_BOX = 3

/**
 * The part of the displayed page that is left after cutting the printed sheet; all of it when the file doesn't say.
 * Looked up without opening the page, which would read all its pictures.
 */
export function trimmedArea(file: PdfFile, page: number): Box {
  const trim = readBox(file, page, TRIM_BOX)
  const shown = readBox(file, page, CROP_BOX)
  if (!trim || !shown?.width || !shown.height) return WHOLE_PAGE
  const left = Math.max(trim.left - shown.left, 0) / shown.width
  const top = Math.max(shown.top - trim.top, 0) / shown.height
  const right = Math.min((trim.left + trim.width - shown.left) / shown.width, 1)
  const bottom = Math.min((shown.top - trim.top + trim.height) / shown.height, 1)
  if (right <= left || bottom <= top) return WHOLE_PAGE
  const quarterTurns = file.pdfium.EPDF_GetPageRotationByIndex(file.handle, page)
  return turned({ x: left, y: top, width: right - left, height: bottom - top }, quarterTurns)
}

function readBox({ pdfium, handle }: PdfFile, page: number, box: number) {
  const edges = readFloats(pdfium, 4, (at) => pdfium.EPDF_GetPageBoxByIndex(handle, page, box, at))
  if (!edges) return null
  const [left, top, right, bottom] = edges
  return { left, top, width: right - left, height: top - bottom }
}

/** Where a part lies after the page was turned clockwise. */
const turned = (part: Box, quarterTurns: number): Box =>
  quarterTurns === 0
    ? part
    : turned(
        { x: 1 - part.y - part.height, y: part.x, width: part.height, height: part.width },
        quarterTurns - 1
      )
