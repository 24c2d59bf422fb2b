/** What a user does and sees in the main window. */
import type { Program } from './program.ts'
import { until } from './until.ts'

/** A control of this role and name, as a user or a screen reader knows it. */
export const control = ({ page }: Program, role: string, name: string) =>
  page.locator(`::-p-aria([name=${JSON.stringify(name)}][role="${role}"])`)

export const click = (program: Program, role: string, name: string) => control(program, role, name).click()

export const press = (program: Program, name: string) => click(program, 'button', name)

export async function chooseFromMenu(program: Program, ...entries: string[]) {
  for (const entry of entries) await click(program, 'menuitem', entry)
}

export const showsText = ({ page }: Program, text: string) =>
  page.waitForFunction((text) => document.body.innerText.includes(text), {}, text)

/** Waits until the book in the live preview has such an element, however often it loads anew meanwhile. */
export const previewShows = (program: Program, selector: string) =>
  until(`${selector} in the preview`, async () => (await program.preview()).$(selector).catch(() => null))
