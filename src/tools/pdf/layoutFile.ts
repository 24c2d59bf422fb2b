import { readFile, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { BookPage } from './pageLayout.ts'

/**
 * Links and texts are read by runs that aren't told the direction or the trimming, so the images' run leaves the pages
 * of the finished book beside its folder.
 */
const layoutFile = (folder: string) => path.join(path.dirname(path.resolve(folder)), 'layout.json')

export const writeLayout = (folder: string, bookPages: BookPage[]) =>
  writeFile(layoutFile(folder), JSON.stringify(bookPages))

/** Null when no images were made before. */
export async function readLayout(folder: string): Promise<BookPage[] | null> {
  const text = await readFile(layoutFile(folder), 'utf8').catch(() => null)
  return text && JSON.parse(text)
}
