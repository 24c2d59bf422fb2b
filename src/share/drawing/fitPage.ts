export interface Extent {
  width: number
  height: number
}

/** Pages of other proportions than the book's keep theirs, unless the book stretches them. */
export function fitPage(picture: Extent, size: Extent, stretch: boolean) {
  const scale = Math.min(size.width / picture.width, size.height / picture.height)
  const width = picture.width * scale
  const height = picture.height * scale
  // A difference of a pixel or two comes from rounding and would leave a hairline of paper.
  if (stretch || (size.width - width < 3 && size.height - height < 3))
    return { x: 0, y: 0, width: size.width, height: size.height }
  return { x: (size.width - width) / 2, y: (size.height - height) / 2, width, height }
}

/** A thumbnail that shows what lies on the page has the page's shape, and is as large as the one of its picture alone. */
export function thumbSize(thumb: Extent, page: Extent): Extent {
  const side = Math.max(thumb.width, thumb.height)
  const { width, height } = fitPage(page, { width: side, height: side }, false)
  const isAlike = Math.abs(width - thumb.width) < 3 && Math.abs(height - thumb.height) < 3
  return isAlike ? thumb : { width: Math.round(width), height: Math.round(height) }
}
