import { BookConfigProto } from '../book/BookConfigProto.ts'
import type { Consent } from '../misc/consent.ts'
import { HtmlPageOptions } from './htmlPageOptions.ts'

export type PublishFormat = 'html' | 'exe' | 'app' | 'apk' | 'plugin' | 'pdf'

/** The last three are final. */
export type PublishTaskStatus = 'prepare' | 'publishing' | 'success' | 'fail' | 'cancel'

/** What every format's options hold. */
export interface PublishOutputInfo {
  type: PublishFormat
  /** Target folder. */
  savePath: string
  /** Whole path of the target file, for formats that write one file. */
  wholePath: string
  configData: BookConfigProto
  consent?: Consent
}

/** A format's options as its panel gives them, without the book. */
export type PublishParams = Omit<PublishOutputInfo, 'configData'>

export interface PublishRequest<Info extends PublishOutputInfo = PublishOutputInfo> {
  type: PublishFormat
  outputInfo: Info
}

export interface PublishProgressInfo {
  /** 0 to 100. */
  progress: number
  status: PublishTaskStatus
  errCode: string
  errMsg: string
  /** What lay behind a failure: the full disk, the missing permission. */
  reason?: string
  /** Only with the status "success". */
  data?: { endPath: string; endBook: BookConfigProto }
}

export interface PDFOutputInfo extends PublishOutputInfo {
  type: 'pdf'
  /** "hd": pages of the book's own size, with their links. Anything else: half that size, without links. */
  quality: string
  /** Always empty. */
  pdfHTMLPath: string
  bookWidth: number
  bookHeight: number
}

export const DEFAULT_HTML_FILENAME = 'index'

/** Options of an HTML publication; a panel remembers them whole. */
export class HtmlOptions extends HtmlPageOptions {
  /** The user chose the page file's name and title; in a batch they may come from each PDF instead. */
  customHTMLFilename = true
  customHTMLTitle = true
  wholePath = ''
  /** Without extension. */
  filename = DEFAULT_HTML_FILENAME
  /** Only kept with the options; nothing acts on it. */
  isToCd = false
  isOutputZip = false
  type = 'html' as const
  savePath = ''
  override isCreateHtmlText = true
  isLowercase = false

  constructor({ htmlTitle = '' }: { htmlTitle?: string } = {}) {
    super()
    this.htmlTitle = htmlTitle
  }
}

export class Book2HTMLOptsClass extends HtmlOptions implements PublishOutputInfo {
  configData = new BookConfigProto()
  declare consent?: Consent
}
