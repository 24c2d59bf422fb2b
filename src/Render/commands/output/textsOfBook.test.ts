// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { store } from '@render/store/index.ts'
import { openBook } from './ofBook.ts'
import { optionsForBook } from './textsOfBook.ts'

test('a book keeps what was typed for it, also when it is saved; a copy of it starts anew', () => {
  const { Main, ToolBar } = store
  Main.projectClientBookId = '1'
  const unnamed = {
    Title: 'Our garden',
    productName: 'flipbook',
    productVersion: '2.5',
    htmlTitle: 'Flipbook',
    htmlKeywords: 'roses',
    ...openBook()
  }
  ToolBar.projectPath = '/a/Spring.vdpk'
  const saved = optionsForBook(unnamed)
  expect(saved).toMatchObject({
    Title: 'Our garden',
    productName: 'Spring',
    htmlTitle: 'Spring',
    htmlKeywords: 'roses'
  })
  const published = { ...saved, ...openBook() }
  ToolBar.projectPath = '/a/Summer.vdpk'
  expect(optionsForBook(published)).toMatchObject({
    Title: 'Summer',
    productName: 'Summer',
    productVersion: '',
    htmlKeywords: ''
  })
})
