import { BookConfigProto } from './BookConfigProto.ts'

export enum ConvertEngine {
  newEngine = '1',
  inner = '2',
  gs = '3',
  texthd = '4'
}

/** Image quality of each preset; the longest side and the resolution tell FSD and HD apart. */
const CONVERT_DEFINITION = { FSD: '90', HD: '90', SD: '88' }

export const DEFAULT_CUT_DIRECTION = '0'
export const DEFAULT_TEXT_DEFINITION = '216'

/** The options of one PDF conversion. All values are texts, numbers too. */
export class PDFConvertOpts {
  DEBUG = ''
  LIMITPAGECOUNT = '1000'
  /** Cutting of wide pages: "-1" automatic, "0" none, "1" to "3" the three cut modes. */
  WIDEPAGE = '-1'
  /** Image format of the pages: "jpg" or "png". */
  M = 'jpg'
  /** Image quality, 0 to 100. */
  Q = CONVERT_DEFINITION.FSD
  /** The PDF's password. */
  G = ''
  /** The page range, as "1-12"; empty: every page. */
  R = ''
  /** Resolution in dots per inch. */
  D = '144'
  /** "Y" or "N": take over links, text for the search, and bookmarks as the outline. */
  L = 'Y'
  S = 'Y'
  B = 'Y'
  E: string = ConvertEngine.newEngine
  /** Longest side of a page image in pixels. */
  maxLength = '1280'
  /** Texts that become links: "no", "url", "tel" or "all". */
  textLink = 'no'
  /** "1": wide pages are cut from right to left. */
  r2l = DEFAULT_CUT_DIRECTION
  /** "1": the bleed margin is cut off. */
  BLEED = '0'
  /** Resolution of the text engine. */
  textDefinition = DEFAULT_TEXT_DEFINITION

  constructor(opts: Partial<Pick<PDFConvertOpts, 'E' | 'textLink' | 'r2l'>> = {}) {
    this.E = opts.E || this.E
    this.textLink = opts.textLink || this.textLink
    this.r2l = opts.r2l || this.r2l
  }
}

const QUALITY_PRESETS = {
  FSD: { definition: CONVERT_DEFINITION.FSD, maxLength: '3000', selectDPI: '260' },
  HD: { definition: CONVERT_DEFINITION.HD, maxLength: '1920', selectDPI: '110' },
  SD: { definition: CONVERT_DEFINITION.SD, maxLength: '1280', selectDPI: '85' }
}

export class QualityClass {
  definition: string
  maxLength: string
  selectDPI: string

  constructor(type: string) {
    const preset = type === 'FSD' || type === 'SD' ? QUALITY_PRESETS[type] : QUALITY_PRESETS.HD
    this.definition = preset.definition
    this.maxLength = preset.maxLength
    this.selectDPI = preset.selectDPI
  }
}

export const QUALITY_LEVELS = ['FSD', 'HD', 'SD']
export const CUSTOM_QUALITY = QUALITY_LEVELS.length

/** The state of the quality section. */
export class PageQualityClass {
  /** The place in `QUALITY_LEVELS`, or `CUSTOM_QUALITY`. */
  selectQuality = 0
  selectDPI: string
  definition: string
  maxLength: string
  imgFormat = 'jpg'

  constructor() {
    const preset = new QualityClass('FSD')
    this.selectDPI = preset.selectDPI
    this.definition = preset.definition
    this.maxLength = preset.maxLength
  }
}

/** The conversion request of one book, as a batch sends it. */
export class DIV2OdovConvertClass {
  book = new BookConfigProto()
  pdfs: string[] = []
  isReimport = false
  convertOpts = new PDFConvertOpts()
  /** The pages go into a temporary book, to be inserted or to replace others. */
  isInsert = false
}
