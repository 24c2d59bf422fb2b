import type { BookConfig } from '@share/book/BookConfig.ts'
import { checkBooleanLike } from '@share/book/checkBooleanLike.ts'
import { toSwitchText } from '@share/book/settings/settingValues.ts'
import { dateTimeText } from '@share/tools/time.ts'
import { useMain } from './Main.ts'
import { useSecondarySider } from './SecondarySider.ts'

/** Copies the entries of a book's `bookConfig` that live outside the settings tree. Absent ones change nothing. */
export function keepStoredValues(bookConfig: Partial<BookConfig>) {
  const main = useMain()
  const sider = useSecondarySider()
  const keep: Record<string, (value: never) => void> = {
    TableOfContentButtonVisible: (value) => (sider.TableOfContentButtonVisible = value),
    isHideTabelOfContentNodes: (value) => (sider.isHideTabelOfContentNodes = value),
    CreatedTime: (value: string) => (main.projectCreatedTime = value || dateTimeText()),
    ClientBookId: (value: string) => (main.projectClientBookId = value || String(Date.now())),
    CreatedVersion: (value: string) => (main.projectCreatedVersion = value || main.appInfo.appVersion),
    totalPageCount: (value) => (main.projectImportInfo.pageLength = value),
    largePageWidth: (value) => (main.projectImportInfo.largePageWidth = value),
    largePageHeight: (value) => (main.projectImportInfo.largePageHeight = value),
    BookTemplateName: (value) => (main.templateSelectedType = value),
    BookThemeName: (value) => (main.themeSelectedType = value),
    leafcast_pages: (value) => (main.leafcast_pages = value),
    isHasPdf: (value) => (main.isHasPdf = value),
    isShowAssistantPerson: (value) => (main.isShowAssistantPerson = value),
    RightToLeft: (value) => (main.isRightToLeft = checkBooleanLike(value) ? '1' : '0'),
    isAccessibilityButtonVisible: (value) => (main.isAccessibilityButtonVisible = toSwitchText(value)),
    pageNumberCaption: (value) => sider.PARSE_PAGE_SETTING(value)
  }
  for (const key of Object.keys(main.aboutContent))
    keep[key] = (value) => Object.assign(main.aboutContent, { [key]: value })

  for (const [key, value] of Object.entries(bookConfig)) {
    if (Object.hasOwn(keep, key)) keep[key](value as never)
  }
}
