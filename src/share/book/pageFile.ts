/** Where a page has no file of a kind, its record says "none" or nothing. */
export const isPageFile = (place?: string): place is string => Boolean(place) && place !== 'none'
