/**
 * Takes the pictures of the design panel's tiles from the real viewer, with pages of the sample book in it.
 * Run it after changing a skin, a theme or a scene:
 * node utils/tiles/makeTiles.ts [templates] [themes] [scenes] [name ...]
 */
import { execFileSync } from 'node:child_process'
import { appendFile, copyFile, mkdir, mkdtemp, readFile, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { pathToFileURL } from 'node:url'
import { unzipSync } from 'fflate'
import type { Browser } from 'puppeteer-core'
import sharp from 'sharp'
import { DEFAULT_TEMPLATE_TYPE } from '../../src/share/book/constants.ts'
import { Default } from '../../src/share/book/Default.ts'
import { getDefaultSettingObj } from '../../src/share/book/settings/settingValues.ts'
import { openBook, openBrowser } from '../../tests/viewer/reader.ts'
import { writeTestBook } from '../../tests/viewer/testBook.ts'
import { random } from '../demo/almanac/landscapes.ts'
import { ROOT, SHOTS, TILE, type Shot } from './shots.ts'

/** Decides where flakes, stars and clouds fall. With this one, several meteors are in sight. */
const SCENE_SEED = 1329

/** The sample book's pages for April to July; the middle two are shown. */
const FIRST_PAGE = 7
const sample = unzipSync(await readFile(path.join(ROOT, 'resources/demo/demo.vdpk')))

async function layOutBook(folder: string, { template = DEFAULT_TEMPLATE_TYPE, background, settings }: Shot) {
  const backGroundImgURL = background ? 'files/background.png' : ''
  await writeTestBook(folder, {
    pageCount: 4,
    template,
    settings: {
      ...getDefaultSettingObj(),
      ...Default,
      ...settings,
      backGroundImgURL,
      largePageWidth: 900,
      largePageHeight: 1200,
      // Small as the window is, it stands for a computer's.
      maxWidthToSmallMode: 0,
      maxHeightToSmallMode: 0
    },
    store: (kind, page) => ({
      name: `${page}.jpg`,
      content: Buffer.from(sample[`files/${kind}/${FIRST_PAGE + page - 1}.jpg`])
    })
  })
  await appendFile(path.join(folder, 'javascript/config.js'), `;Math.random = (${random})(${SCENE_SEED})`)
  if (background) await copyFile(background, path.join(folder, backGroundImgURL))
}

async function take(browser: Browser, folder: string, shot: Shot) {
  await layOutBook(folder, shot)
  const viewport = { width: TILE.width * shot.zoom, height: TILE.height * shot.zoom }
  // For a reader who wants nothing to move, a scene stands still in full swing.
  const page = await openBook(browser, `${pathToFileURL(folder)}/index.html#p=2`, { viewport, isStill: true })
  await page.waitForNetworkIdle()
  const tile = sharp(await page.screenshot()).resize(TILE.width * shot.density, TILE.height * shot.density)
  await page.close()
  await mkdir(path.dirname(shot.file), { recursive: true })
  await (
    shot.file.endsWith('.jpg')
      ? tile.jpeg({ quality: 88, mozjpeg: true })
      : tile.png({ palette: shot.density > 1 })
  ).toFile(shot.file)
}

execFileSync(process.execPath, [path.join(ROOT, 'utils/build/ensure.ts')], { stdio: 'inherit' })
const asked = process.argv.slice(2)
const scratch = await mkdtemp(path.join(os.tmpdir(), 'tiles-'))
const browser = await openBrowser()
try {
  for (const [kind, shots] of Object.entries(SHOTS)) {
    for (const [index, shot] of shots.entries()) {
      if (asked.length && !asked.some((word) => word === kind || word === shot.name)) continue
      await take(browser, path.join(scratch, kind + index), shot)
      console.log(`Made ${path.relative(ROOT, shot.file)}.`)
    }
  }
} finally {
  await browser.close()
  await rm(scratch, { recursive: true, force: true })
}
