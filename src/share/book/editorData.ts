/** A clickable area of a page: a place in fractions of the page's size, and an address or a page number from 1. */
export interface LinkAnnotation {
  location: { x: number; y: number; width: number; height: number }
  action: { url?: string; pageIndex?: string }
}

/** What javascript/editor.js holds. A page that is missing from the list has no links. */
export interface BookEditor {
  setting: object
  fixed_pos: number
  pageAnnos: (LinkAnnotation[] | null)[]
}
