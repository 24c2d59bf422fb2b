/** The catalogue key of what is wrong with a typed page number; empty when nothing is. A page count of 0 is unknown. */
export function checkPageNumber(entry: string, pageCount: number): string {
  if (entry === '' || entry === '0') return 'replacePage.numTips'
  if (!/^[1-9]\d*$/.test(entry)) return 'replacePage.format'
  return pageCount && Number(entry) > pageCount ? 'pageRange.exceed' : ''
}
