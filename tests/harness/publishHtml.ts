import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import type { Program } from './program.ts'
import { press } from './user.ts'

export async function startPublishingHtml(program: Program, target: string) {
  const { page, desktop } = program
  await mkdir(target, { recursive: true })
  await press(program, 'Publish')
  await page.waitForSelector('::-p-text(HTML Settings)')
  await desktop.answer(target)
  await press(program, 'Browse')
  await page.waitForFunction(
    (place) => [...document.querySelectorAll('input')].some(({ value }) => value === place),
    {},
    target
  )
  await press(program, 'Confirm')
}

/** Publishes the open book into a folder, and gives the address that opens it. */
export async function publishHtml(program: Program, target: string) {
  await startPublishingHtml(program, target)
  await program.page.waitForSelector('::-p-text(Publish successfully!)')
  return pathToFileURL(path.join(target, 'index.html')).href
}
