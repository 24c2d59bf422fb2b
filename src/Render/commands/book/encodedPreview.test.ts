// @vitest-environment happy-dom
import type { PreviewedPicture } from '@share/codec/encodedPage.ts'
import { ErrorReturnData } from '@share/misc/returnData.ts'
import { expect, test, vi } from 'vitest'
import { answers, sent, succeed } from '@render/testing/host.ts'
import { store } from '@render/store/index.ts'
import { dealPagesArr, toBase64Js } from './encodedPreview.ts'

test('three pages from the first protected one are encoded, and a picture that is lost is passed over', async () => {
  const names = ['a.jpg', 'lost.jpg', 'B.PNG', 'c.bmp', 'd.jpg']
  store.Main.leafcast_pages = names.map((name) => ({ l: name, t: name }))
  answers.set('ENCODE_PICTURE', ({ picture }: PreviewedPicture) =>
    picture === 'lost.jpg' ? new ErrorReturnData('ENOENT') : succeed(true)()
  )
  const failed = vi.spyOn(console, 'error').mockImplementation(() => {})

  await toBase64Js(2, 'key')
  expect(failed).toHaveBeenCalledOnce()
  const bothOf = (page: number) => [
    ['thumb', page],
    ['page', page]
  ]
  expect(sent).toEqual([
    ['ENCODE_PICTURE', { picture: 'lost.jpg', script: 'lost.js', pages: bothOf(2) }, 'key'],
    ['ENCODE_PICTURE', { picture: 'B.PNG', script: 'B.js', pages: bothOf(3) }, 'key']
  ])

  const pages = dealPagesArr(2)
  expect(pages.map(({ l }) => l)).toEqual(['a.jpg', 'lost.js', 'B.js', 'c.bmp', 'd.jpg'])
  expect(pages[2]).toMatchObject({ lS: '.PNG', tS: '.PNG' })
})
