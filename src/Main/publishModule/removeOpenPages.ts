import fs from 'node:fs/promises'
import path from 'node:path'
import type { BookConfigProto } from '@share/book/BookConfigProto.ts'

/**
 * The folder may hold the book as it was published before it had its password. What it shows of pages that are protected
 * now must not stay readable beside them.
 */
export async function removeOpenPages({ leafcast_pages }: BookConfigProto, folder: string) {
  const isProtected = (page: number) => leafcast_pages[page - 1]?.l?.endsWith('.js')
  for (const name of ['page', 'thumb', 'basic-html']) {
    const place = path.join(folder, 'files', name)
    const files = await fs.readdir(place).catch(() => [])
    const open = files.filter((file) => isProtected(Number(/^(?:page)?(\d+)\./.exec(file)?.[1])))
    for (const file of open) await fs.rm(path.join(place, file))
  }
}
