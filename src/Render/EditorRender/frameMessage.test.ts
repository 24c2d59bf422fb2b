import { expect, test } from 'vitest'
import { wishOf } from './frameMessage.ts'

const frame = {} as Window
const key = (data: object) => ({ type: 'EDITOR_KEY_DOWN', data: { keyCode: 123, ...data } })

test.each([
  [{ type: 'EDITOR_HAS_LOADED' }, 'show'],
  ['{"type":"EDITOR_CLOSE_WIN"}', 'close'],
  [key({ ctrlKey: true, altKey: true }), 'devTools'],
  [key({ ctrlKey: true }), undefined],
  [{ type: 'EDITOR_KEY_DOWN' }, undefined],
  [{ type: 'EDITOR_ERROR', data: 'TypeError' }, { toLog: 'TypeError' }],
  ['no JSON', undefined],
  [null, undefined]
])('%j from the frame asks for %s, and nothing from elsewhere', (data, wish) => {
  expect(wishOf({ source: frame, data }, frame)).toEqual(wish)
  expect(wishOf({ source: {} as Window, data }, frame)).toBeUndefined()
})
