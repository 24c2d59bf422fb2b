/*
 * Makes the sky as layers: shaders that work on the pixels so far, and SVG markup for the stars.
 * The plain gradient ignores what lies below and so has to come first; light and clouds are then
 * worked into the colours they find.
 */
import { bell, lit, mix, ramp, smooth } from './colour.ts'
import { disc, faded, glow, random, repeat } from './markup.ts'
import { fractal, noise } from './noise.ts'
import { HEIGHT, shade, WIDTH } from './picture.ts'

/** The colours run from the top down to `horizon`. */
export const air = (colours: string[], horizon = HEIGHT) => shade((_x, y) => ramp(colours, y / horizon))

export const halo = (atX: number, atY: number, radius: number, colour: string, strength: number) =>
  shade((x, y, below) => lit(below, colour, strength * Math.exp(-Math.hypot(x - atX, y - atY) / radius)))

/** Shafts of light that fan out from a place. */
export const rays = (atX: number, atY: number, reach: number, colour: string, strength: number) =>
  shade((x, y, below) => {
    // Only the angle enters the noise, so a shaft runs straight out from its source.
    const shaft = smooth(-0.25, 0.7, fractal(Math.atan2(y - atY, x - atX) * 9, 3.3, 3))
    const distance = Math.hypot(x - atX, y - atY)
    return lit(below, colour, strength * shaft * bell(distance, reach) * smooth(0, 160, distance))
  })

interface Overcast {
  horizon: number
  /** From -1 for a clear sky to 1 for a closed one. */
  cover: number
  light: string
  shadow: string
  seed?: number
}

/** A sheet of clouds overhead, which closes up towards the horizon. */
export const overcast = ({ horizon, cover, light, shadow, seed = 0 }: Overcast) =>
  shade((x, y, below) => {
    if (y > horizon) return below
    // The 170 keeps this finite at the horizon. With the horizon at 720 it runs from 1/890 at the
    // top to 1/170, so clouds get about five times narrower.
    const distance = 1 / (horizon - y + 170)
    const [u, v] = [(x - WIDTH / 2) * distance * 1.3 + seed, 2600 * distance]
    const density = (shift: number, layers: number) =>
      fractal(u + 0.2 * noise(u * 2, v * 2), v + shift, layers, 0.55) + cover
    const thickness = density(0, 7)
    // The second density is taken a little higher up: thicker there means shadow here, thinner
    // means light.
    const colour = mix(light, shadow, 0.2 + thickness * 0.7 + (density(-0.12, 4) - thickness) * 1.6)
    return mix(below, colour, smooth(0, 0.45, thickness) * smooth(0, 140, horizon - y))
  })

export function starlight(seed: number, count: number, where: (x: number, y: number) => number) {
  const next = random(seed)
  return repeat(count, () => {
    const [x, y, size] = [next() * WIDTH, next() * HEIGHT, next()]
    // A dropped star takes four draws and a kept one five, so changing `where` moves the stars
    // after it.
    if (next() > where(x, y)) return ''
    const colour = next() < 0.25 ? '#ffe6c8' : '#e4edff'
    const star = faded(0.25 + size * 0.75, disc(x, y, 0.55 + size ** 14 * 1.7, colour))
    return size > 0.99 ? glow(x, y, 15, colour, 0.4) + star : star
  })
}
