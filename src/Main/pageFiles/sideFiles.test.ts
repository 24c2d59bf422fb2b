import { mkdtemp, readFile, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { ProjectDirectory } from '../bookSkeleton/index.ts'
import { replaceFile } from '../utils/index.ts'
import {
  isMediaEditorInForce,
  positionFileNumber,
  readEditor,
  readMediaEditor,
  readSearchConfig,
  readTextPosition,
  relabelPositionFile
} from './index.ts'

const folder = await mkdtemp(path.join(os.tmpdir(), 'side-files-'))
afterAll(() => rm(folder, { recursive: true }))

async function fileWith(text: string) {
  const file = path.join(folder, 'side.js')
  await replaceFile(file, text)
  return file
}

test.each([
  [readEditor, '', { setting: {}, fixed_pos: 0, pageAnnos: [] }],
  [
    readEditor,
    'var pageEditor={pageAnnos: [null, [{action:{url:"a:b]};"}}]], own :1} ;\nalert(1)',
    { setting: {}, fixed_pos: 0, pageAnnos: [null, [{ action: { url: 'a:b]};' } }]], own: 1 }
  ],
  [readMediaEditor, 'var other = 1', { pageConfig: {}, pages: [] }],
  [readMediaEditor, 'readerConfig = {"pages":[{"items":[]}]}', { pageConfig: {}, pages: [{ items: [] }] }],
  [readSearchConfig, '', []],
  [readSearchConfig, 'var textForPages = ["a \\" b", "key: value"]', ['a " b', 'key: value']],
  [readTextPosition, '', undefined],
  [
    readTextPosition,
    'positionForPages[10] = {page:11,positions:["positionForPages[0] = 1"]}; positionForPages[9]={page:10,positions:[]}',
    { page: 10, positions: [] }
  ]
])('%# a side file is read as data', async (read, text, value) => {
  expect(await read(await fileWith(text))).toEqual(value)
})

test.each(['{"pageAnnos":[', 'process.exit()', '{a:(1)}'])(
  '%s fails with the name of the file',
  async (value) => {
    await expect(readEditor(await fileWith(`var pageEditor = ${value}`))).rejects.toThrow('side.js')
  }
)

test.each([
  [
    'positionForPages[0] = {page:1,positions:[{w:"a"}]};',
    'positionForPages[6] = {"page":7,"positions":[{"w":"a"}]}'
  ],
  [
    "positionForPages[0]={page:1,positions:[{w:'a'}]}",
    `positionForPages[6] = {"page":7,"positions":[{w:'a'}]}`
  ],
  ['nothing', 'nothing']
])('%s is relabelled', async (before, after) => {
  const file = await fileWith(before)
  await relabelPositionFile(file, positionFileNumber('/2024/text_position[7].js')!)
  expect(await readFile(file, 'utf8')).toBe(after)
})

test('the multimedia data is in force only once the editor has saved it', async () => {
  const book = new ProjectDirectory(folder)
  const verdicts = [await isMediaEditorInForce(book)]
  const mention = JSON.stringify({ pages: [{ items: [{ content: { text: '{"pageEditor":' } }] }] })
  for (const text of [
    '',
    'var readerConfig = {"pageEditor":[],"pages":3}',
    `var readerConfig = ${mention}`
  ]) {
    await replaceFile(book.FILES_EDITOR_CONFIG_FILE, text)
    verdicts.push(await isMediaEditorInForce(book))
  }
  expect(verdicts).toEqual([false, false, false, true])
})
