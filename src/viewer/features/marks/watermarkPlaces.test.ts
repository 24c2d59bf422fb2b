import { expect, it } from 'vitest'
import { watermarkPlaces, type Mark } from './watermarkPlaces.ts'

const page = { width: 600, height: 800 }
const mark: Mark = { width: 100, height: 50, rotation: 0, spacing: 20, position: 'center' }

it('puts a single mark where it belongs, clear of the edges even when turned', () => {
  const place = (change: Partial<Mark>) =>
    watermarkPlaces({ ...mark, ...change }, page).map(({ x, y }) => [Math.round(x), Math.round(y)])
  expect(place({})).toEqual([[300, 400]])
  expect(place({ position: 'top-left' })).toEqual([[70, 45]])
  expect(place({ position: 'bottom-center' })).toEqual([[300, 755]])
  expect(place({ position: 'bottom-right', rotation: 90 })).toEqual([[555, 730]])
})

it('covers the page, or its edges, without marks that overlap or leave it', () => {
  const tiles = watermarkPlaces({ ...mark, position: 'tile' }, page)
  expect(tiles).toHaveLength(4 * 11)
  expect(Math.min(...tiles.map(({ x }) => x))).toBeGreaterThanOrEqual(70)
  expect(watermarkPlaces({ ...mark, position: 'page-edges' }, page)).toHaveLength(4 * 2 + 9 * 2)
  expect(watermarkPlaces({ ...mark, position: 'tile', width: 2000 }, page)).toHaveLength(11)
  const tiny = { ...mark, width: 1, height: 1, spacing: 0 }
  expect(watermarkPlaces({ ...tiny, position: 'tile' }, page)).toHaveLength(60 * 80)
})
