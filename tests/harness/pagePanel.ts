import type { Program } from './program.ts'
import { until } from './until.ts'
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
      // On a busy machine a click into a dialog that has just opened can get lost.
      const source = isPdf ? 'Import PDF' : 'Import Image'
      await until(`the tab "${source}"`, async () => {
        await inDialog(source)
        return (await page.$(`#type [aria-label="${source}"][aria-pressed=true]`)) !== null
      })
      const { length: earlier } = await desktop.asked()
      await until('the file dialog', async () => {
        await inDialog('Browse')
        return (await desktop.asked()).length > earlier
      })
      await desktop.answer(...files)
      await page.waitForSelector(isPdf ? '#type input[title$=".pdf"]' : '#type figure')
    },
    confirm: () => page.locator('.page-panel footer .primary').click(),
    closed: () => page.waitForSelector('.page-panel [role=dialog]', { hidden: true })
  }
}
