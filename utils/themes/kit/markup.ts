/** Small words for SVG, beside those of the sample book's landscapes. */
import { gradient } from '../../demo/almanac/landscapes.ts'
import { HEIGHT, WIDTH } from './picture.ts'

export * from '../../demo/almanac/landscapes.ts'

export type Point = [number, number]

export const TURN = 2 * Math.PI

export const repeat = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('')

/**
 * `chance` has to stay below 1: with four choices 0.99 gives index 3, while 1 gives index 4 and so
 * undefined.
 */
export const pick = <T>(choices: T[], chance: number) => choices[Math.floor(chance * choices.length)]

export const through = (points: Point[]) =>
  `M${points.map(([x, y]) => `${x.toFixed(2)} ${y.toFixed(2)}`).join('L')}`

/** The path of a point as `t` goes from 0 to 1. */
export const trace = (point: (t: number) => Point, steps = 120) =>
  through(Array.from({ length: steps + 1 }, (_, step) => point(step / steps)))

export const shape = (path: string, fill: string, opacity = 1) =>
  `<path d="${path}" fill="${fill}" opacity="${opacity}"/>`

export const stroke = (path: string, colour: string, width: number, opacity = 1) =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-opacity="${opacity}"/>`

export const box = (x: number, y: number, width: number, height: number, fill: string, round = 0) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${round}" fill="${fill}"/>`

/**
 * Two half circles, since an arc that ends where it starts draws nothing.
 */
export const ring = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0`

export const faded = (opacity: number, markup: string) => `<g opacity="${opacity}">${markup}</g>`

/** `angle` in degrees. */
export const placed = (x: number, y: number, angle: number, size: number, markup: string) =>
  `<g transform="translate(${x} ${y}) rotate(${angle}) scale(${size})">${markup}</g>`

/**
 * The copy is flipped about x = 0, so the markup has to be drawn around that line and moved to its
 * place afterwards.
 */
export const mirrored = (markup: string) => `${markup}<g transform="scale(-1 1)">${markup}</g>`

/** Fills a path with evenly spaced colours: downwards, unless `way` says otherwise. */
export function graded(path: string, colours: string[], way?: Parameters<typeof gradient>[1]) {
  // Three colours stop at 0, 0.5 and 1. There must be at least two, as a single one would divide 0
  // by 0.
  const { fill, markup } = gradient(
    colours.map((colour, index) => [index / (colours.length - 1), colour]),
    way
  )
  return markup + shape(path, fill)
}

/**
 * Counts on through the whole run, so that no two filters share an id when several land in one
 * SVG.
 */
let filters = 0
function filtered(steps: string, markup: string) {
  const id = `f${++filters}`
  // The area is given outright, 200 beyond the sheet on each side, since the usual one is fitted
  // to the shape and would cut off wide blurs.
  const area = `filterUnits="userSpaceOnUse" x="-200" y="-200" width="${WIDTH + 400}" height="${HEIGHT + 400}"`
  return `<filter id="${id}" ${area} color-interpolation-filters="sRGB">${steps}</filter><g filter="url(#${id})">${markup}</g>`
}

export const blurred = (radius: number, markup: string) =>
  filtered(`<feGaussianBlur stdDeviation="${radius}"/>`, markup)

/** Lifts things off the ground by `height`. */
export const shadowed = (height: number, colour: string, opacity: number, markup: string) =>
  filtered(
    `<feDropShadow dx="${height * 0.5}" dy="${height * 0.8}" stdDeviation="${height * 0.9}" flood-color="${colour}" flood-opacity="${opacity}"/>`,
    markup
  )

export const shining = (radius: number, markup: string) => blurred(radius, markup) + markup

/**
 * The noise pushes the line about by up to 2 units, then its blue channel becomes cover, 3.2 *
 * blue - 0.9: nothing below 0.28, full from about 0.6. So the line frays and breaks into grains.
 */
export const chalked = (markup: string) =>
  filtered(
    `<feTurbulence type="fractalNoise" baseFrequency=".45" numOctaves="2" result="dust"/>
     <feDisplacementMap in="SourceGraphic" in2="dust" scale="4" xChannelSelector="R" yChannelSelector="G" result="line"/>
     <feColorMatrix in="dust" values="0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 0 3.2 0 -.9"/><feComposite in="line" operator="in"/>`,
    markup
  )

export const words = (x: number, y: number, size: number, colour: string, text: string, angle = 0) =>
  placed(
    x,
    y,
    angle,
    1,
    `<text font-family="Liberation Serif, serif" font-style="italic" font-size="${size}" fill="${colour}">${text}</text>`
  )

/** Places that keep `gap` apart; `where` tells how likely one is taken. */
export function scatter(next: () => number, gap: number, where: (x: number, y: number) => number = () => 1) {
  const places: Point[] = []
  // Six tries for each square of side `gap`: a gap of 60 gives 3600. Crowded tries are dropped, so
  // the loop ends even when the sheet is full.
  for (let tries = (6 * WIDTH * HEIGHT) / gap ** 2; tries > 0; tries--) {
    const [x, y] = [next() * (WIDTH + 80) - 40, next() * (HEIGHT + 80) - 40]
    if (places.every(([px, py]) => (px - x) ** 2 + (py - y) ** 2 > gap ** 2)) places.push([x, y])
  }
  // Thinned only after the spacing is settled, so a place refused here leaves a hole that no other
  // fills.
  return places.filter(([x, y]) => next() < where(x, y))
}

/** A light out of focus. */
export function bokeh(x: number, y: number, r: number, colour: string, alpha: number) {
  // Brighter at the rim than in the middle, then gone over the last 15 percent.
  const { fill, markup } = gradient(
    [
      [0, colour, alpha * 0.75],
      [0.85, colour, alpha],
      [1, colour, 0]
    ],
    { radial: true }
  )
  return markup + shape(ring(x, y, r), fill)
}
