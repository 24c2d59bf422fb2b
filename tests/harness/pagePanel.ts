import type { Program } from './program.ts'
import { press } from './user.ts'

/** Opens the page panel, and works it as a user does. */
export async function openPagePanel(program: Program) {
  const { page, desktop } = program
  await page.locator('.primary-sider ::-p-text(Page)').click()
  await page.waitForSelector('.page-list')
  const inDialog = (text: string) =>
    page.locator(`.page-panel [role=dialog] button::-p-text(${text})`).click()

  return {
    inDialog,
    select: (number: number) => page.locator(`#book-page-${number - 1}`).click(),
    /** Waits until the list has this many pages, and this one selected. */
    shows: (selected: number, count: number) =>
      page.waitForSelector(`[aria-selected=true][aria-posinset="${selected}"][aria-setsize="${count}"]`),
    /** Opens one of the two dialogs and gives it a PDF or pictures. */
    async choose(dialog: 'Add New Page' | 'Replace Page', ...files: string[]) {
      const isPdf = files[0].endsWith('.pdf')
      await press(program, dialog)
      await inDialog(isPdf ? 'Import PDF' : 'Import Image')
      await desktop.answer(...files)
      await inDialog('Browse')
      await page.waitForSelector(isPdf ? '#type input[title$=".pdf"]' : '#type figure')
    },
    confirm: () => page.locator('.page-panel footer .primary').click(),
    closed: () => page.waitForSelector('.page-panel [role=dialog]', { hidden: true })
  }
}
