/** A picture is a list of layers on a sheet of 1800 x 1200: SVG markup, or work on the pixels so far. */
import sharp from 'sharp'
import { clamp, times, type Rgb } from './colour.ts'

export const WIDTH = 1800
export const HEIGHT = 1200

/** The side of the square at the upper left that is kept of a picture that repeats. */
export const TILE = 600

/** Pixels to a unit of the sheet. */
export const SCALE = 1920 / WIDTH

class Pixels {
  readonly width = WIDTH * SCALE
  readonly height = HEIGHT * SCALE
  readonly values = new Float32Array(this.width * this.height * 3)

  get(column: number, row: number): Rgb {
    const at = (clamp(row, 0, this.height - 1) * this.width + clamp(column, 0, this.width - 1)) * 3
    return [this.values[at], this.values[at + 1], this.values[at + 2]]
  }

  set(column: number, row: number, colour: Rgb) {
    const at = (row * this.width + column) * 3
    for (let i = 0; i < 3; i++) this.values[at + i] = clamp(colour[i])
  }
}

export type Layer = string | ((pixels: Pixels) => void)
export type Picture = () => Layer[]

type Shader = (x: number, y: number, below: Rgb, look: (x: number, y: number) => Rgb) => Rgb

/** Gives every place a colour. `look` tells the colour of any place as it was before. */
export const shade =
  (shader: Shader): Layer =>
  (pixels) => {
    const before = new Pixels()
    before.values.set(pixels.values)
    const look = (x: number, y: number) => before.get(Math.round(x * SCALE), Math.round(y * SCALE))
    for (let row = 0; row < pixels.height; row++) {
      for (let column = 0; column < pixels.width; column++) {
        pixels.set(column, row, shader(column / SCALE, row / SCALE, before.get(column, row), look))
      }
    }
  }

/** 0 in the middle of the sheet, where the book lies, and 1 in its corners. */
export const outwards = (x: number, y: number) => Math.hypot(x / WIDTH - 0.5, y / HEIGHT - 0.5) * Math.SQRT2

export const vignette = (strength: number) =>
  shade((x, y, below) => times(below, 1 - strength * outwards(x, y) ** 2.5))

export async function paint(layers: Layer[]) {
  const pixels = new Pixels()
  for (const layer of layers) {
    if (typeof layer === 'string') await layOver(pixels, layer)
    else layer(pixels)
  }
  const bytes = Uint8Array.from(pixels.values, (value) => Math.round(value * 255))
  return sharp(bytes, { raw: { width: pixels.width, height: pixels.height, channels: 3 } })
}

async function layOver({ width, height, values }: Pixels, markup: string) {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${WIDTH} ${HEIGHT}" stroke-linecap="round" stroke-linejoin="round" color-interpolation-filters="sRGB">${markup}</svg>`
  const drawn = await sharp(Buffer.from(svg), { unlimited: true }).ensureAlpha().raw().toBuffer()
  for (let pixel = 0; pixel < width * height; pixel++) {
    const cover = drawn[pixel * 4 + 3] / 255
    for (let i = 0; i < 3; i++)
      values[pixel * 3 + i] += (drawn[pixel * 4 + i] / 255 - values[pixel * 3 + i]) * cover
  }
}
