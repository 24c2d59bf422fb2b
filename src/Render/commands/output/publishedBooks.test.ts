// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { answers, sent, succeed } from '@render/testing/host.ts'
import type { Book } from './ofBook.ts'
import { appForReaders, rememberApp } from './publishedApps.ts'
import { readerIdInBatch } from './readerId.ts'

const lastStored = (key: unknown) =>
  sent.findLast(([channel, name]) => channel === 'SET_STORE' && name === key)?.[2]

beforeEach(() => {
  sent.length = 0
  answers.set('GET_STORE', (key) => succeed(lastStored(key))())
})

/** What is published, and which publication's app and readers' notes it continues, counted from 1. */
type Publication = [project: string, pdf: string, bookId: string, continues: number]

test.each<[string, Publication[]]>([
  [
    'a project, whatever it is made from',
    [
      ['/tulip.vdpk', '/tulip.pdf', 'a', 1],
      ['/tulip.vdpk', '/corrected.pdf', 'b', 1],
      ['/tulip.vdpk', '', 'b', 1]
    ]
  ],
  [
    'a project that lies elsewhere now',
    [
      ['/tulip.vdpk', '', 'a', 1],
      ['/2026/tulip.vdpk', '', 'a', 1]
    ]
  ],
  [
    'a PDF that is imported afresh, or goes through batches',
    [
      ['', '/tulip.pdf', 'a', 1],
      ['', '/tulip.pdf', 'b', 1],
      ['', '/other/tulip.pdf', 'c', 3],
      ['', '/tulip.pdf', 'd', 1]
    ]
  ],
  [
    'a project whose PDF is published without it, also after it was moved',
    [
      ['/tulip.vdpk', '/tulip.pdf', 'a', 1],
      ['', '/tulip.pdf', 'b', 1],
      ['/tulip.vdpk', '', 'a', 1],
      ['', '/tulip.pdf', 'c', 1],
      ['/2026/tulip.vdpk', '', 'a', 1]
    ]
  ],
  [
    'an original beside its copy, to which its PDF belongs',
    [
      ['/tulip.vdpk', '/tulip.pdf', 'a', 1],
      ['', '/tulip.pdf', 'b', 1],
      ['/tulip 2027.vdpk', '/tulip.pdf', 'a', 3],
      ['', '/tulip.pdf', 'c', 1],
      ['/tulip.vdpk', '', 'a', 1],
      ['/tulip 2027.vdpk', '', 'a', 3]
    ]
  ]
])('the next edition continues %s', async (_, publications) => {
  const apps: string[] = []
  const readers: string[] = []
  for (const [index, [project, pdf, bookId]] of publications.entries()) {
    const book: Book = { ofBook: [project, pdf, bookId], proposedTitle: '' }
    const proposed = { appid: `app${index + 1}`, appname: '', appicon: '', vcode: 1, vname: '' }
    const app = await appForReaders(proposed, book)
    await rememberApp(app, book)
    apps.push(app.appid)
    readers.push(await readerIdInBatch(book))
  }
  const continued = publications.map(([, , , first]) => first)
  expect(apps).toEqual(continued.map((first) => `app${first}`))
  expect(readers.map((id) => readers.indexOf(id) + 1)).toEqual(continued)
})
