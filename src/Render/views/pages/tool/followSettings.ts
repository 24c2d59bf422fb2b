/** The settings that name pages. A stretch of pages grows and shrinks with the book; a move leaves it where it is. */
import type { BookConfig } from '@share/book/BookConfig.ts'
import { homePageOf } from '@share/book/homePage.ts'
import { onePerPage, type PageChange } from '@share/book/pageChanges.ts'
import type { PasswordClass } from '@share/book/PasswordClass.ts'
import { readPageNumberRules, writePageNumberRules } from '@share/book/pageNumberCaption.ts'

const NEW_PAGE = NaN

/** For each page of the changed book, the number that it had. */
function formerNumbers(change: PageChange, count: number, addedCount: number) {
  const numbers = Array.from({ length: count }, (_, position) => position + 1)
  return change.arrange(
    numbers,
    onePerPage([], addedCount, () => NEW_PAGE)
  )
}

function followCaptions(captions: string, former: number[], count: number) {
  const rules = readPageNumberRules(captions).flatMap((rule) => {
    const { pageNum1, pageNum2 } = rule
    const isRuled = (page: number) => page >= pageNum1 && page <= pageNum2
    const [first, last] = [former.findIndex(isRuled) + 1, former.findLastIndex(isRuled) + 1]
    // A template's rules may reach beyond the book's end, and wait there for further pages.
    if (!first) return pageNum2 > count ? rule : []
    return { ...rule, pageNum1: first, pageNum2: pageNum2 > count ? Math.max(last, pageNum2) : last }
  })
  return writePageNumberRules(rules)
}

export function followSettings(config: BookConfig, change: PageChange, count: number, addedCount: number) {
  // Page 1 stands for the book's beginning, whichever page that is.
  const homePage = homePageOf(String(config.HomeURL))
  if (homePage > 1) config.HomeURL = `%${change.renumber(homePage)}%`

  const former = formerNumbers(change, count, addedCount)
  if (config.pageNumberCaption && former.length !== count)
    config.pageNumberCaption = followCaptions(String(config.pageNumberCaption), former, count)
}

/** The protection begins behind the last page that was free: no deletion lays a page open, no insertion locks one. */
export function followProtection(info: PasswordClass, change: PageChange, count: number, addedCount: number) {
  const former = formerNumbers(change, count, addedCount)
  const firstProtected = Number(info.excludeFrontPages)
  if (info.isProtectAll || firstProtected <= 1 || former.length === count) return
  const lastFree = former.findLastIndex((page) => page < firstProtected) + 1
  info.excludeFrontPages = lastFree + 1
}
