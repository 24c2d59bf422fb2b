import { expect, it } from 'vitest'
import { fittingPosition } from './backgroundPosition.ts'

const size = (width: number, height: number) => ({ width, height })
const phone = size(390, 844)
const screen = size(1920, 1080)

it.each([
  ['a wide picture on an upright phone', 'Stretch', size(1920, 1280), phone, 'Fill'],
  ['the same on a screen', 'Stretch', size(1920, 1280), screen, 'Stretch'],
  ['an upright picture on a screen', 'Stretch', size(1080, 1920), screen, 'Fill'],
  ['a strip of colours', 'Stretch', size(8, 1000), screen, 'Stretch'],
  ['a picture that has not come', 'Stretch', size(0, 0), phone, 'Stretch'],
  ['another choice', 'Tile', size(1920, 1280), phone, 'Tile']
] as const)('places %s', (_, chosen, picture, window, position) => {
  expect(fittingPosition(chosen, picture, window)).toBe(position)
})
