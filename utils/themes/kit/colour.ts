/** Red, green and blue from 0 to 1. */
export type Rgb = [number, number, number]

const known = new Map<string, Rgb>()

/** Takes "#rrggbb"; asked for at every pixel, so it remembers. */
function rgb(colour: string | Rgb): Rgb {
  if (typeof colour !== 'string') return colour
  let value = known.get(colour)
  if (!value) {
    value = [1, 3, 5].map((at) => parseInt(colour.slice(at, at + 2), 16) / 255) as Rgb
    known.set(colour, value)
  }
  return value
}

export const clamp = (value: number, least = 0, most = 1) => Math.min(most, Math.max(least, value))

/** 0 at `from`, 1 at `to`, eased between; `from` may be the larger. */
export function smooth(from: number, to: number, value: number) {
  const t = clamp((value - from) / (to - from))
  return t * t * (3 - 2 * t)
}

/** 1 at no distance, fading like a bell. */
export const bell = (distance: number, width: number) => Math.exp(-((distance / width) ** 2))

export function mix(from: string | Rgb, to: string | Rgb, share: number): Rgb {
  const [a, b, t] = [rgb(from), rgb(to), clamp(share)]
  return [a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t, a[2] + (b[2] - a[2]) * t]
}

export function times(colour: string | Rgb, factor: number): Rgb {
  const [r, g, b] = rgb(colour)
  return [r * factor, g * factor, b * factor]
}

/** Adds light, which never burns out. */
export function lit(colour: Rgb, light: string | Rgb, strength: number): Rgb {
  const glow = rgb(light)
  const channel = (i: number) => 1 - (1 - colour[i]) * (1 - clamp(glow[i] * strength))
  return [channel(0), channel(1), channel(2)]
}

/** The colour at a place from 0 to 1 on a smooth way through evenly spaced colours. */
export function ramp(colours: string[], place: number): Rgb {
  const at = clamp(place, 0, 0.9999) * (colours.length - 1)
  const index = Math.floor(at)
  const t = at - index
  const near = (step: number) => rgb(colours[clamp(index + step, 0, colours.length - 1)])
  const [a, b, c, d] = [near(-1), near(0), near(1), near(2)]
  const channel = (i: number) =>
    b[i] +
    0.5 *
      t *
      (c[i] - a[i] + t * (2 * a[i] - 5 * b[i] + 4 * c[i] - d[i] + t * (3 * (b[i] - c[i]) + d[i] - a[i])))
  return [channel(0), channel(1), channel(2)]
}

export const css = (colour: Rgb) => `rgb(${colour.map((channel) => Math.round(clamp(channel) * 255))})`
