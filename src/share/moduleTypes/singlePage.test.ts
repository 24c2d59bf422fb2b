import { expect, test } from 'vitest'
import { type SinglePage, singlePageLine, singlePageReader } from './singlePage.ts'

test('pages are read from among progress lines, wherever the output is cut', () => {
  const size = { w: 595, h: 841 }
  const pages = ['1.pdf', '2.pdf'].map((name) => ({
    name,
    ...size,
    isUnfit: name === '2.pdf',
    hasLab: false
  }))
  const output = pages.map((page) => `${singlePageLine(page)}process:50.0\n`).join('')
  for (let cut = 0; cut < output.length; cut++) {
    const found: SinglePage[] = []
    const read = singlePageReader((page) => found.push(page))
    read(output.slice(0, cut))
    read(output.slice(cut))
    expect(found).toEqual(pages)
  }
})
