import { existsSync } from 'node:fs'
import { workingBook } from '../bookSkeleton/index.ts'
import { isOwnPage, isPage, rememberOwnPage } from '../gate/index.ts'
import { placeInside } from '../utils/index.ts'

const inBook = (files: string[]) =>
  files.flatMap((file) => {
    const place = placeInside(workingBook().dir, file)
    return place && existsSync(place) ? [{ file, place }] : []
  })

/** The attached pages that this user has neither added nor trusted. */
export async function findForeignPages(files: string[]) {
  const pages = inBook(files.filter(isPage))
  const areOwn = await Promise.all(pages.map(({ place }) => isOwnPage(place)))
  return pages.filter((_page, index) => !areOwn[index]).map(({ file }) => file)
}

export async function trustPages(files: string[]) {
  for (const { place } of inBook(files)) await rememberOwnPage(place)
}
