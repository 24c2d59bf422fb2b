/**
 * The order of the finished book. In the cutting modes "2" and "3" the first spread holds the back cover, on its left or
 * on its right. The converter orders texts and links by this, and the program the pictures.
 */
export function backCoverLast<Page>(pages: Page[], cuttingMode: string): Page[] {
  const backCover = { '2': 0, '3': 1 }[cuttingMode]
  if (backCover === undefined) return pages
  return [...pages.filter((_, index) => index !== backCover), ...pages.slice(backCover, backCover + 1)]
}
