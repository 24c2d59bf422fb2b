/**
 * Makes the sample project that the home page offers: prints the almanac as a PDF, and has the program itself import
 * and save it. Run it after changing the almanac: node utils/demo/makeDemo.ts
 */
import { execFileSync } from 'node:child_process'
import { mkdir, readFile } from 'node:fs/promises'
import path from 'node:path'
import { build } from 'esbuild'
import type { BookConfigProto } from '../../src/share/book/BookConfigProto.ts'
import type { HostServices } from '../../src/share/bridge/hostServices.ts'
import type { ConvertTaskRequest } from '../../src/share/moduleTypes/convert.ts'
import { askMain } from '../../tests/harness/askMain.ts'
import { startProgram } from '../../tests/harness/program.ts'
import { until } from '../../tests/harness/until.ts'
import { openBrowser } from '../../tests/viewer/reader.ts'
import { buildContext } from '../build/context.ts'
import { ALMANAC } from './almanac/pages.ts'

const root = path.resolve(import.meta.dirname, '../..')
const demo = path.join(root, 'resources/demo/demo.vdpk')

/** The evening colours of the cover go on around the book. */
const LOOK = {
  bookTitle: 'The Year Outside',
  toolbarColor: '#2a1b30',
  bgBeginColor: '#6a4658',
  bgEndColor: '#2f2038',
  loadingBackground: '#2f2038',
  // Readers of the sample need no source, which is as large as all its pages.
  mainPDF: '',
  isHasPdf: 0
}

async function newBook(): Promise<BookConfigProto> {
  const { outputFiles } = await build({
    stdin: { contents: `export * from './src/share/book/BookConfigProto'`, resolveDir: root },
    bundle: true,
    write: false,
    format: 'esm',
    define: buildContext('base', root).define
  })
  const { BookConfigProto } = await import(`data:text/javascript,${encodeURIComponent(outputFiles[0].text)}`)
  return new BookConfigProto()
}

/** A page without an address may load no files, so the typefaces come with it. */
async function typeface(family: string, file: string) {
  const font = await readFile(path.join(root, 'node_modules/@fontsource-variable', file), 'base64')
  return `@font-face { font-family: '${family}'; font-weight: 100 900; src: url(data:font/woff2;base64,${font}) }`
}

async function printAlmanac(pdf: string) {
  const styles = await Promise.all([
    typeface('Fraunces', 'fraunces/files/fraunces-latin-opsz-normal.woff2'),
    typeface('Inter', 'inter/files/inter-latin-wght-normal.woff2'),
    readFile(path.join(import.meta.dirname, 'almanac/almanac.css'), 'utf8')
  ])
  const browser = await openBrowser()
  const page = await browser.newPage()
  await page.setContent(
    `<html lang="en"><title>${LOOK.bookTitle}</title><style>${styles.join('')}</style>${ALMANAC}`
  )
  await page.evaluate(() => document.fonts.ready.then(() => {}))
  await page.pdf({ path: pdf, preferCSSPageSize: true, printBackground: true, outline: true })
  await browser.close()
}

execFileSync(process.execPath, [path.join(root, 'utils/build/ensure.ts')], { stdio: 'inherit' })
const program = await startProgram()
try {
  const pdf = path.join(program.home, 'almanac.pdf')
  await printAlmanac(pdf)

  const convertOpts = {
    M: 'jpg',
    Q: '88',
    D: '144',
    L: 'Y',
    S: 'Y',
    B: 'Y',
    E: '1',
    maxLength: '1800',
    WIDEPAGE: '0'
  }
  const request = {
    type: 'single',
    convertOpts: { book: await newBook(), pdfs: [pdf], isReimport: false, isInsert: false, convertOpts }
  } as ConvertTaskRequest
  const { taskId } = await askMain(program, 'CONVERT_BEFORE', request)
  await program.page.evaluate((taskId) => {
    ;(window as unknown as HostServices).hostChannels.send('CONVERT_START', taskId)
  }, taskId)
  const { errMsg, data } = await until('the converted book', async () => {
    const info = await askMain(program, 'CONVERT_GET_PROGRESS', taskId)
    return ['success', 'fail', 'cancel'].includes(info.status) && info
  })
  if (!data) throw new Error(errMsg)

  Object.assign(data.config.bookConfig, LOOK)
  // The browser's outline loses the blank at which a heading wraps.
  data.config.ols[0].caption = LOOK.bookTitle
  await mkdir(path.dirname(demo), { recursive: true })
  await askMain(program, 'SAVE_VDPK', {
    book: data.config,
    savePath: demo,
    srcDir: data.outputDir,
    hasPsw: false
  })
  console.log(`Made ${path.relative(root, demo)}.`)
} finally {
  await program.stop()
}
process.exit()
