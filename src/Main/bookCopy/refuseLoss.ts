import { readdir, readFile, stat } from 'node:fs/promises'
import path from 'node:path'
import { crc32 } from 'node:zlib'
import { reasonToAsk, type Consent } from '@share/misc/consent.ts'
import { zipFileList } from '../utils/index.ts'
import type { MissingFile } from './copyFiles.ts'

const CONFIG = 'javascript/config.js'
const PICTURE_FOLDERS = ['files/page', 'files/thumb']
const ENCODED_PAGE = /(^|\/)files\/page\/\d+\.js$/

/** A book from elsewhere may never have had its PDF. Where readers may download it, the user has been asked. */
const SOURCE_PDF = /^files\/[^/]+\.pdf$/i

interface Destination {
  /** The file or folder that the copy is going to; none where nobody can look. */
  replaces?: string
  /** The book that has lost the files. */
  bookDir: string
  /** The user does without them. */
  consent?: Consent
}

/**
 * The working book lies among the system's temporary files, which some systems clear by age. What it has lost may
 * still be in an older project file or publication, so that one must stay. Elsewhere the user decides.
 */
export async function refuseLoss(missing: MissingFile[], { replaces, bookDir, consent }: Destination) {
  if (!missing.length) return
  const older = replaces && (await lookInto(replaces))
  if (older) {
    const held = await heldBy(older, missing, bookDir)
    if (held.length) throw new Error(`The older copy was kept. ${reasonToAsk('toLoss', namesOf(held))}`)
    return
  }
  const lost = missing.filter(({ newName }) => !SOURCE_PDF.test(newName))
  if (lost.length && !consent?.toLoss) throw new Error(reasonToAsk('toLoss', namesOf(lost)))
}

const namesOf = (files: MissingFile[]) => files.map(({ name }) => name)

interface OlderBook {
  names: string[]
  /** What tells the pictures of its pages, whatever they are called. */
  pictures: () => Promise<string[]>
}

const isPicture = ({ newName }: MissingFile) => PICTURE_FOLDERS.includes(path.posix.dirname(newName))

async function heldBy({ names, pictures }: OlderBook, missing: MissingFile[], bookDir: string) {
  const stems = names.map(stemOf)
  const held = missing.filter(
    (file) => !isPicture(file) && stems.some((stem) => stem.endsWith(stemOf(file.newName)))
  )
  const lostPictures = missing.filter(isPicture)
  if (!lostPictures.length) return held
  // Pages change their numbers. The pictures of deleted ones stay in the working book.
  const own = new Set(await picturesIn(bookDir))
  return (await pictures()).every((picture) => own.has(picture)) ? held : [...lostPictures, ...held]
}

/** Nothing when there is no book, or one that nobody can look into: in a program, or behind a password. */
async function lookInto(place: string): Promise<OlderBook | undefined> {
  const isFolder = await stat(place).then(
    (older) => older.isDirectory(),
    () => undefined
  )
  if (isFolder === undefined) return undefined
  const older = await (isFolder ? lookIntoFolder(place) : lookIntoZip(place)).catch(() => undefined)
  const isReadable = older?.names.some((name) => `/${name}`.endsWith(`/${CONFIG}`))
  return isReadable && !older?.names.some((name) => ENCODED_PAGE.test(name)) ? older : undefined
}

async function lookIntoFolder(folder: string): Promise<OlderBook> {
  await stat(path.join(folder, CONFIG))
  // Beside the book there may be anything, and much of it.
  const namesIn = async (part: string) =>
    (await readdir(path.join(folder, part), { recursive: true })).map(
      (name) => `${part}/${name.replaceAll(path.sep, '/')}`
    )
  const names = [...(await namesIn('javascript')), ...(await namesIn('files'))]
  return { names, pictures: () => picturesIn(folder) }
}

async function lookIntoZip(file: string): Promise<OlderBook> {
  const entries = await zipFileList(file)
  const pictures = entries.filter(({ name }) =>
    PICTURE_FOLDERS.some((folder) => `/${path.posix.dirname(name)}`.endsWith(`/${folder}`))
  )
  return {
    names: entries.map(({ name }) => name),
    pictures: async () => pictures.map(({ size, checksum }) => printOf(size, checksum))
  }
}

async function picturesIn(bookDir: string) {
  const prints: string[] = []
  for (const folder of PICTURE_FOLDERS.map((folder) => path.join(bookDir, folder))) {
    for (const name of await readdir(folder).catch(() => [])) {
      const picture = await readFile(path.join(folder, name))
      prints.push(printOf(picture.length, crc32(picture)))
    }
  }
  return prints
}

const printOf = (size: number, checksum: number) => `${size} ${checksum}`

/** A logo may have been of another kind, and names may have been lowered. */
const stemOf = (name: string) => `/${name.replace(/\.\w+$/, '').toLowerCase()}`
