/** Environment variables that tell a converter what its prescribed arguments have no place for. */

/** Has a run for thumbnails leave them to the next one, which makes them in passing from the page images. */
export const PAGE_IMAGES_FOLLOW = 'FOLIONIX_PAGE_IMAGES_FOLLOW'

/** "1" when the book is read from right to left, so that the right half of a wide page comes first. */
export const RIGHT_TO_LEFT = 'FOLIONIX_RIGHT_TO_LEFT'
