import type { LinkAnnotation } from './editorData.ts'
import {
  boxOf,
  isNormalMediaPage,
  styleOf,
  type EditedPage,
  type PlacedItem,
  type SavedReaderConfig
} from './placedItems.ts'
import type { PagePlacer } from './placeOnPage.ts'

/** Where a click leads: to an address, which may be any text, or to a page, whose number counts from 1. */
interface LinkTarget {
  address?: string
  page?: number
}

/** A clickable area, in fractions of its page. */
export type PageLink = LinkTarget & Pick<LinkAnnotation, 'location'>

/** The links that the converter has found on a page. */
export const annotationLinks = (
  annotations: (LinkAnnotation | null)[] | null | undefined,
  placer: PagePlacer
): PageLink[] =>
  (annotations ?? []).flatMap((annotation) =>
    annotation?.location
      ? {
          location: placer(annotation.location),
          address: annotation.action?.url,
          page: Number(annotation.action?.pageIndex) || undefined
        }
      : []
  )

export function targetOf({ actionList }: PlacedItem): LinkTarget {
  const { linkList, pageIndex } = actionList?.[0] ?? {}
  return {
    address: linkList && (linkList.urlHead ?? '') + (linkList.url ?? ''),
    page: Number(pageIndex) || undefined
  }
}

export function placedLink(item: PlacedItem, { pageWidth = 1, pageHeight = 1 } = {}): PageLink {
  const { x, y, width, height } = boxOf(item)
  return {
    location: { x: x / pageWidth, y: y / pageHeight, width: width / pageWidth, height: height / pageHeight },
    ...targetOf(item)
  }
}

/** Every link of a page in the multimedia editor's data, also of one that was put in after the editor had saved. */
export const linksOfEditedPage = (
  page: EditedPage | null | undefined,
  placer: PagePlacer,
  pageConfig?: Partial<SavedReaderConfig['pageConfig']>
): PageLink[] =>
  isNormalMediaPage(page)
    ? page.items.map((item) => placedLink(item, pageConfig))
    : annotationLinks(page?.insertPageLink, placer)

/** An address as the multimedia editor's data keeps it. */
export function splitAddress(address: string) {
  const urlHead = /^[a-z][a-z\d+.-]*:(?:\/\/)?/i.exec(address)?.[0] ?? ''
  return { urlHead, url: address.slice(urlHead.length) }
}

/** A PDF's link among the multimedia editor's items. */
export function pdfLinkItem(
  { location: { x, y, width, height }, address, page }: PageLink,
  { pageWidth = 1, pageHeight = 1 }: SavedReaderConfig['pageConfig']
): PlacedItem {
  const box = { x: x * pageWidth, y: y * pageHeight, width: width * pageWidth, height: height * pageHeight }
  return {
    style: styleOf(box),
    actionList: [!address && page ? { pageIndex: String(page) } : { linkList: splitAddress(address ?? '') }],
    isFromPdf: true
  }
}

/** What the author has put on a page, or changed there. */
export const authorsItems = (page?: EditedPage | null) =>
  isNormalMediaPage(page) ? page.items.filter((item) => !item?.isFromPdf) : []

/** The page with the author's items, above the links of another PDF. */
export const withPdfLinks = (
  page: EditedPage | null | undefined,
  links: PageLink[],
  pageConfig: SavedReaderConfig['pageConfig']
): EditedPage => ({
  ...page,
  items: [...links.map((link) => pdfLinkItem(link, pageConfig)), ...authorsItems(page)],
  insertPage: undefined,
  insertPageLink: undefined
})
