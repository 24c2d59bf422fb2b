import { plainDigits } from '@share/tools/plainDigits.ts'

/** Japanese keyboards write "ー" for a dash, but in words such as "カバー" it is a letter. */
const RANGE = /^(.+?)\s*(?:[-–−~－～〜]|ー(?=[\d０-９]))\s*(.+)$/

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
