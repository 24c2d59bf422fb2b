/** Small stand-ins for the shipped resources, for tests that name them by `vi.mock`. */
import { createWriteStream, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { pipeline } from 'node:stream/promises'
import { afterAll } from 'vitest'
import { ZipFile } from 'yazl'

/** What a book folder is built from, as far as the main process names it. The contents tell where a copy came from. */
const SCRIPTS = [
  'editor',
  'BookPreview',
  'deString',
  'jquery-3.5.1.min',
  'pageItems.min',
  'LoadingJS',
  'Browser',
  'listenerChange',
  'pdf.worker',
  'pdf',
  'pdf.sandbox',
  'resource_skeleton',
  'emptyBook_config'
]

const FILES = [
  ...SCRIPTS.map((name) => `javascript/${name}.js`),
  'javascript/pdf.data.zip',
  'image/folionix.png',
  'html/BookPreview.html',
  'html/Upload.html',
  'basic-html/basic-html.html',
  'basic-html/basic-html.css',
  'reader/js/app.js',
  'reader/js/chunk-vendors.js',
  'reader/css/app.css',
  'reader/css/chunk-vendors.css',
  'reader/style/fonts/icons.woff',
  'templateStatic/mb_icon/next.png'
]

const folder = mkdtempSync(path.join(os.tmpdir(), 'resources-test-'))
afterAll(() => rmSync(folder, { recursive: true, force: true }))
for (const name of FILES) {
  const file = path.join(folder, 'staticResource', name)
  mkdirSync(path.dirname(file), { recursive: true })
  writeFileSync(file, `resource ${name}${name.startsWith('html/') ? ' %GENERATOR%' : ''}`)
}

const template = new ZipFile()
for (const name of ['style/template.css', 'javascript/LoadingJS.js', 'javascript/main_preview.js']) {
  template.addBuffer(Buffer.from('template Metro'), name)
}
template.end()
const templates = path.join(folder, 'staticResource', 'template')
mkdirSync(templates)
await pipeline(template.outputStream, createWriteStream(path.join(templates, 'Metro.zip')))

export const PUBLIC_PATH = folder
