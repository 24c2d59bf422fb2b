/**
 * Draws the themes' background pictures: node utils/themes/drawThemes.ts [theme ...]
 * The same code gives the same pictures. Afterwards make their tiles: node utils/tiles/makeTiles.ts themes
 */
import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { Sharp } from 'sharp'
import { paint, SCALE, TILE, type Picture } from './kit/picture.ts'
import * as lands from './pictures/lands.ts'
import * as patterns from './pictures/patterns.ts'
import * as plants from './pictures/plants.ts'
import * as skies from './pictures/skies.ts'
import * as surfaces from './pictures/surfaces.ts'
import * as things from './pictures/things.ts'

const PICTURES: Record<string, Picture> = {
  ...lands,
  ...patterns,
  ...plants,
  ...skies,
  ...surfaces,
  ...things
}

const THEMES = path.resolve(import.meta.dirname, '../../resources/staticResource/theme')

/** Every reader of a book loads its background. */
const MOST_BYTES = 150_000
const QUALITIES = [94, 90, 86, 82, 78, 74, 70, 66, 62]

/** As PNG these pictures would weigh ten times as much. A book's copy gets its ending from the content. */
async function encode(picture: Sharp) {
  let bytes = Buffer.alloc(0)
  for (const quality of QUALITIES) {
    bytes = await picture.jpeg({ quality, mozjpeg: true }).toBuffer()
    if (bytes.length <= MOST_BYTES) break
  }
  return bytes
}

const asked = process.argv.slice(2)
for (const key of asked.length ? asked : Object.keys(PICTURES)) {
  const picture = await paint(PICTURES[key]())
  const side = TILE * SCALE
  const bytes = await encode(
    key === 'Stationery' ? picture.extract({ left: 0, top: 0, width: side, height: side }) : picture
  )
  await mkdir(path.join(THEMES, key), { recursive: true })
  await writeFile(path.join(THEMES, key, 'innerMainbgImgUrl.png'), bytes)
  console.log(`${key}: ${Math.round(bytes.length / 1000)} KB`)
}
