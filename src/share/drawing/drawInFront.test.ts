import { expect, test } from 'vitest'
import type { PlacedContent, PlacedItem } from '../book/placedItems.ts'
import { itemsInFront } from './drawInFront.ts'

const at = (left: number, content?: PlacedContent): PlacedItem => ({
  style: { left: `${left}px`, top: '0px', width: '10px', height: '10px' },
  content
})
const shape = { kind: 'shape', shape: 'ellipse' } as const
const film = { kind: 'video', src: 'film.mp4' } as const

test('only drawn items above a player and over its place lie in front of it', () => {
  const player = at(20, film)
  const front = at(29, shape)
  const items = [at(20, shape), player, at(30, shape), at(10, shape), at(20), at(20, film), front]
  expect(itemsInFront(player, items)).toEqual([front])
})
