import type { LinkAnnotation } from './editorData.ts'
import { boxOf, type PlacedItem } from './placedItems.ts'

/** Where a click leads: to an address, which may be any text, or to a page, whose number counts from 1. */
export interface LinkTarget {
  address?: string
  page?: number
}

/** A clickable area, in fractions of its page. */
export type PageLink = LinkTarget & Pick<LinkAnnotation, 'location'>

export const annotationLink = ({ location, action }: LinkAnnotation): PageLink => ({
  location,
  address: action?.url,
  page: Number(action?.pageIndex) || undefined
})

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
