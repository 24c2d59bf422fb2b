import { existsSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { linkOver } from '../bookCopy/index.ts'
import type { ProjectDirectory } from '../bookSkeleton/index.ts'
import { failingAs, placeInside } from '../utils/index.ts'
import type { Operation } from './changeBook.ts'

/** Takes the files that the book's pages name and the converted book has. Their names come from their contents. */
export const copyImages = ({ config, aside, errors }: Operation, converted: ProjectDirectory) =>
  failingAs(errors.images, async () => {
    for (const name of new Set(config.leafcast_pages.flatMap(({ t, n, l }) => [t, n, l]))) {
      if (!name) continue
      const [source, target] = [placeInside(converted.dir, name), placeInside(aside.dir, name)]
      if (!source || !target) throw new Error(`${name} lies outside the book.`)
      if (!existsSync(source)) continue
      await mkdir(path.dirname(target), { recursive: true })
      await linkOver(source, target)
    }
  })
