import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { afterAll, expect, it, vi } from 'vitest'
import { ProjectDirectory } from '../bookSkeleton/index.ts'
import { wordsOf } from '../pageFiles/index.ts'
import { createTextHTML } from './createTextHTML.ts'

vi.mock('../filePath/publicPath.ts', () => ({
  PUBLIC_PATH: path.resolve(import.meta.dirname, '../../../resources')
}))

const root = mkdtempSync(path.join(os.tmpdir(), 'text-pages-test-'))
afterAll(() => rmSync(root, { recursive: true, force: true }))

/** A book whose pages all hold the given text. */
function bookOf(pages: number, text: string) {
  const output = new ProjectDirectory(mkdtempSync(path.join(root, 'book-')))
  mkdirSync(output.FILES_SEARCH_DIR, { recursive: true })
  const book = new BookConfigProto()
  for (let index = 0; index < pages; index++) {
    book.leafcast_pages.push({ l: `files/page/${index + 1}.jpg`, t: `files/thumb/${index + 1}.jpg` })
    book.search_pages.push({ index })
    writeFileSync(path.join(output.FILES_SEARCH_DIR, `text_position[${index + 1}].js`), text)
  }
  const page = (number: number) =>
    readFileSync(path.join(output.FILES_DIR, 'basic-html', `page${number}.html`), 'utf8')
  const pageFiles = () =>
    readdirSync(path.join(output.FILES_DIR, 'basic-html')).filter((name) => /^page/.test(name))
  return { book, output, page, pageFiles }
}

it.each([
  ['{"positions":[{"word":"Hello "},{"word":"world"}]}', 'Hello world'],
  ['[{w:"old "},{"w":"form"}]', 'old form'],
  ['[{"word":"\\u4f60\\u597d"}]', '你好'],
  ['', '']
])('reads the words of %s', (positions, words) => expect(wordsOf(positions)).toBe(words))

it('links the pages in a circle and lists the neighbours', async () => {
  const { book, output, page } = bookOf(30, '"word":"x"')
  await createTextHTML({ book }, output, 'My Book #1.html')
  const listed = (number: number) =>
    [...page(number).matchAll(/&nbsp;<a href="page(\d+)/g)].map((match) => +match[1])
  expect(listed(1)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10])
  expect(listed(10)).toEqual([4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14])
  expect(listed(30)).toEqual([24, 25, 26, 27, 28, 29, 30])
  expect(page(1)).toContain('href="page30.html" rel="prev"')
  expect(page(30)).toContain('href="page1.html" rel="next"')
  expect(page(30)).toContain('href="../../My%20Book%20%231.html#p=30"')
  expect(page(30)).not.toContain('${')
})

it('shows a text that looks like markup or like a marker as it is', async () => {
  const { book, output, page } = bookOf(1, '"word":"<script>$& ${body.title}"')
  book.leafcast_pages[0].t = 'files/thumb/1."><script>'
  await createTextHTML({ book }, output)
  expect(page(1)).not.toContain('<script>')
  expect(page(1)).toContain('&lt;script&gt;$&amp; ${body.title}')
})

it('writes a page for each picture too, under the name of its book', async () => {
  const { book, output, page, pageFiles } = bookOf(3, '"word":"x"')
  book.search_pages = [{ index: -1 }, { index: 1 }]
  await createTextHTML({ book, bookTitle: '</title>Tom & Eve' }, output)
  expect(pageFiles().sort()).toEqual(['page1.html', 'page2.html', 'page3.html'])
  expect([1, 2, 3].map((number) => /<code>\s*(.*?)\s*<\/code>/.exec(page(number))![1])).toEqual(['', 'x', ''])
  expect(page(3)).toContain('<title>Page 3 – &lt;/title>Tom &amp; Eve</title>')
})

it.each([
  [2, 3, ['page1.html', 'page2.html']],
  [3, 0, ['page1.html']],
  [1, 2, ['page1.html', 'page2.html', 'page3.html', 'page4.html']]
])('with protection %i from page %i on writes %j', async (securityType, excludeFrontPages, files) => {
  const { book, output, page, pageFiles } = bookOf(4, '"word":"secret"')
  Object.assign(book.bookConfig, { securityType, excludeFrontPages })
  await createTextHTML({ book }, output)
  expect(pageFiles().sort()).toEqual(files)
  expect(page(1).includes('secret')).toBe(excludeFrontPages > 0)
  expect(page(1)).toContain(`href="${files.at(-1)}" rel="prev"`)
})
