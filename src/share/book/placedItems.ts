import type { LinkAnnotation } from './editorData.ts'

/** What an element of the multimedia editor shows. Files are named from the editor's folder: "./files/extfile/…". */
export type PlacedContent =
  | { kind: 'picture'; src: string; alt?: string }
  | {
      kind: 'text'
      text: string
      /** Height of the letters in pixels of the editor's page. */
      size: number
      colour?: string
      font?: string
      isBold?: boolean
      isItalic?: boolean
      align?: 'left' | 'center' | 'right'
    }
  | { kind: 'shape'; shape: 'rectangle' | 'ellipse'; fill?: string; line?: string; lineWidth?: number }
  | { kind: 'video'; src: string; poster?: string; playsByItself?: boolean; loops?: boolean }
  | { kind: 'sound'; src: string; playsByItself?: boolean; loops?: boolean }

/** An element that the multimedia editor has placed; its measures are pixel texts of the editor's page. */
export interface PlacedItem {
  style?: Record<'left' | 'top' | 'width' | 'height', string> & { opacity?: number; rotation?: number }
  /** The first link of the first action is what a click opens. */
  actionList?: { linkList?: { urlHead?: string; url?: string }[] }[]
  /** Nothing for a clickable area without a look of its own. */
  content?: PlacedContent
}

export interface EditedPage {
  items?: PlacedItem[]
  /** The links of a page that was put in after the editor had saved. */
  insertPageLink?: LinkAnnotation[] | null
}

/** The multimedia editor's data, as its file leaves it to the viewer. Before its first save `pages` is only a number. */
export interface ReaderConfig {
  pageConfig?: { pageWidth: number; pageHeight: number }
  pages?: EditedPage[] | number
}
