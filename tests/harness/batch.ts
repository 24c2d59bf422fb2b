/** Works the open batch dialog. */
import type { Program } from './program.ts'
import { press } from './user.ts'

export async function addFolder(program: Program, folder: string) {
  await program.desktop.answer(folder)
  await press(program, 'Add Folder')
  await program.page.waitForSelector('.task-card')
}

/** Waits until the cards are in these states, in any order. */
export const cardsAre = ({ page }: Program, states: string[], timeout?: number) =>
  page.waitForFunction(
    (wanted) =>
      [...document.querySelectorAll<HTMLElement>('.task-card')]
        .map((card) => card.dataset.status)
        .sort()
        .join() === wanted,
    { timeout, polling: 100 },
    states.toSorted().join()
  )

/** Presses the button of the setting with this heading. */
export const editSetting = ({ page }: Program, heading: string) =>
  page.locator(`aside [aria-label="${heading}"] button`).click()
