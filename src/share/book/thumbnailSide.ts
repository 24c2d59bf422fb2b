/** Pixels of a thumbnail's longest side. */
export const THUMBNAIL_SIDE = 480
