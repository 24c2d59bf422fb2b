import {
  Columns2,
  Cpu,
  Crop,
  FileUp,
  Image,
  ListOrdered,
  Replace,
  ScanText,
  TableColumnsSplit
} from '@lucide/vue'
import { ConvertEngine } from '@share/book/convertOptions.ts'
import type { Component } from 'vue'

/** One entry of the column at the left of a conversion dialog, and the section that it leads to. */
export class ImportNav {
  constructor(
    readonly id: string,
    readonly tKey: string,
    readonly icon: Component
  ) {}
}

const NAV_REPLACE = new ImportNav('type', 'replacePage.replace', Replace)
export const NAV_IMPORT = new ImportNav('file', 'importPanel.fileImport', FileUp)
export const NAV_PAGE_RANGE = new ImportNav('range', 'importPanel.range', ListOrdered)
const NAV_LINK = new ImportNav('other', 'importPanel.other', ScanText)
export const NAV_ENGINE = new ImportNav('engine', 'importPanel.engine', Cpu)
export const NAV_CUT = new ImportNav('setting', 'suggestCut.cuttingMode', Columns2)
const NAV_Q = new ImportNav('quality', 'importPanel.quality', Image)
const NAV_INSERT_TYPE = new ImportNav('type', 'newPageModal.fileImport', FileUp)
const NAV_POSTION = new ImportNav('position', 'newPageModal.position', TableColumnsSplit)
const NAV_OTHER = new ImportNav('bleed', 'otherSetting.title2', Crop)

export interface DialogKind {
  isBatch?: boolean
  isReplace?: boolean
  isInsert?: boolean
}

/** The entries of a dialog, by its kind, its source and its engine. */
export function ImportNavs({ isBatch, isReplace, isInsert }: DialogKind, isImage: boolean, engine: string) {
  const settings = [NAV_LINK, NAV_ENGINE, NAV_CUT]
  if (engine !== ConvertEngine.texthd) settings.push(NAV_Q)
  if (engine === ConvertEngine.newEngine) settings.push(NAV_OTHER)

  if (isBatch) return [NAV_PAGE_RANGE, ...settings]
  if (isReplace) return isImage ? [NAV_REPLACE] : [NAV_REPLACE, ...settings]
  if (isInsert) {
    const first = [NAV_INSERT_TYPE, NAV_POSTION]
    return isImage ? first : [...first, NAV_PAGE_RANGE, ...settings]
  }
  return isImage ? [NAV_IMPORT, NAV_Q] : [NAV_IMPORT, NAV_PAGE_RANGE, ...settings]
}
