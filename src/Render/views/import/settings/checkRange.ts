import { plainDigits } from '@share/tools/plainDigits.ts'

/** A page range as the converter takes it, from any keyboard. */
export const plainRange = (typed: string) =>
  plainDigits(typed)
    .replace(/[،，、]/g, ',')
    .replace(/[－ー]/g, '-')

const RANGE = /^\d+(?:-\d+)?(?:,\d+(?:-\d+)?)*$/

/** The catalogue key of what is wrong with a typed page range; empty when nothing is. A page count of 0 is unknown. */
export function checkRange(range: string, pageCount: number): string {
  if (!range) return 'pageRange.empty'
  if (!RANGE.test(range)) return 'pageRange.invalid'
  const exceeds = range.split(',').some((item) => {
    const [first, last = first] = item.split('-').map(Number)
    return first < 1 || last < first || (pageCount > 0 && last > pageCount)
  })
  return exceeds ? 'pageRange.exceed' : ''
}
