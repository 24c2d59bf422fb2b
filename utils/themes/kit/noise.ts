/** Chance that is the same at every run, as a function of the place. */

/** Between 0 and 1, for whole numbers. */
export function hash(x: number, y = 0) {
  let h = Math.imul(x, 0x27d4eb2d) ^ Math.imul(y + 0x3c6ef372, 0x165667b1)
  h = Math.imul(h ^ (h >>> 15), 0x85ebca6b)
  h = Math.imul(h ^ (h >>> 13), 0xc2b2ae35)
  return ((h ^ (h >>> 16)) >>> 0) / 4294967296
}

const ANGLES = Array.from({ length: 256 * 256 }, (_, i) => hash(i & 255, i >> 8) * 2 * Math.PI)
const ACROSS = Float32Array.from(ANGLES, Math.cos)
const DOWN = Float32Array.from(ANGLES, Math.sin)

function corner(column: number, row: number, x: number, y: number) {
  const index = (column & 255) | ((row & 255) << 8)
  return ACROSS[index] * (x - column) + DOWN[index] * (y - row)
}

const ease = (t: number) => t * t * t * (t * (t * 6 - 15) + 10)

/** Smooth, between -1 and 1, with about one hill a unit. */
export function noise(x: number, y: number) {
  const i = Math.floor(x)
  const j = Math.floor(y)
  const u = ease(x - i)
  const upper = corner(i, j, x, y) * (1 - u) + corner(i + 1, j, x, y) * u
  const lower = corner(i, j + 1, x, y) * (1 - u) + corner(i + 1, j + 1, x, y) * u
  return (upper + (lower - upper) * ease(y - j)) * 1.5
}

/** Noise with ever smaller noise on it. Each layer is turned, so that no grid shows. */
export function fractal(x: number, y: number, layers = 5, rough = 0.5, shape = noise) {
  let sum = 0
  for (let layer = 0, weight = 0.6; layer < layers; layer++, weight *= rough) {
    sum += weight * shape(x, y)
    const turned = 1.6 * x - 1.2 * y + 17.3
    y = 1.2 * x + 1.6 * y + 5.9
    x = turned
  }
  return sum
}

/** Mountains, from 0 to about 1: sharp crests, rugged at the top and calm in the valleys. */
export function crests(x: number, y: number, layers = 9) {
  let sum = 0
  for (let layer = 0, weight = 0.55, carried = 1; layer < layers; layer++, weight *= 0.47) {
    const crest = (1 - Math.abs(noise(x, y))) ** 2 * carried
    sum += weight * crest
    carried = Math.min(1, crest * 1.7)
    const turned = 1.7 * x - 1.15 * y + 17.3
    y = 1.15 * x + 1.7 * y + 5.9
    x = turned
  }
  return sum
}

/** The distances to the nearest and the second nearest of points scattered one a unit. */
export function cells(x: number, y: number): [number, number] {
  let nearest = 9
  let second = 9
  for (let i = Math.floor(x) - 1; i <= Math.floor(x) + 1; i++) {
    for (let j = Math.floor(y) - 1; j <= Math.floor(y) + 1; j++) {
      const distance = Math.sqrt((i + hash(i, j) - x) ** 2 + (j + hash(j + 999, i) - y) ** 2)
      second = Math.min(second, Math.max(nearest, distance))
      nearest = Math.min(nearest, distance)
    }
  }
  return [nearest, second]
}

/** Round heaps, as on a cloud. */
export const heaps = (x: number, y: number) => 0.6 - 2 * cells(x, y)[0] ** 2

/** How much a surface of this height turns towards a light at the upper left; 0 where it is level. */
export const relief = (height: (x: number, y: number) => number, x: number, y: number, step = 0.7) =>
  (height(x + step * 0.6, y + step * 0.8) - height(x, y)) / step
