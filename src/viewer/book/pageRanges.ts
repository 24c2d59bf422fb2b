const RANGE = /^(.+?)\s*[-–~]\s*(.+)$/

/** Arabic, Persian and East Asian keyboards have digits of their own; each row of them begins at a multiple of 16. */
export const plainDigits = (typed: string) =>
  typed.replace(/[\u0660-\u0669\u06f0-\u06f9\uff10-\uff19]/g, (digit) => String(digit.charCodeAt(0) % 16))

/**
 * Reads what a reader typed, such as "2,5,8-26". Numbers that lead to no page are left out, but a range may end behind
 * the last page.
 */
export function readPageRanges(
  typed: string,
  pageOf: (number: string) => number | null,
  pageCount: number
): number[] {
  const pages = new Set<number>()
  for (const part of typed.toLowerCase().split(/[,;，、；\u060c\u061b]/)) {
    const text = part.trim()
    const [, start = '', end = ''] = RANGE.exec(text) ?? []
    const from = pageOf(start)
    const to = pageOf(end) ?? (Number(plainDigits(end)) > pageCount ? pageCount : null)
    // A caption may hold a dash itself.
    const first = from && to ? from : pageOf(text)
    const last = from && to ? to : first
    if (!first || !last) continue
    const step = first <= last ? 1 : -1
    for (let page = first; page !== last + step; page += step) pages.add(page)
  }
  return [...pages]
}
