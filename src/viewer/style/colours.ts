/** Colours are "#rrggbb", with or without two digits of their own opacity. */
export const BLACK = '#000000'
export const WHITE = '#ffffff'

/** The least contrast at which text is read without effort. */
export const READABLE = 4.5
const STEPS = 25

const channels = (colour: string) => [1, 3, 5].map((start) => parseInt(colour.slice(start, start + 2), 16))
const digits = (channel: number) => Math.round(channel).toString(16).padStart(2, '0')
const share = (value: number) => Math.min(1, Math.max(0, value))

/** A colour at an opacity from 0 to 1. */
export const translucent = (colour: string, opacity: number) =>
  colour.slice(0, 7) + digits(share(opacity) * 255)

/** What is seen of a colour that lies on a ground at an opacity from 0 to 1. */
export function over(colour: string, ground: string, opacity: number): string {
  const below = channels(ground)
  const mixed = channels(colour).map((channel, i) => below[i] + (channel - below[i]) * share(opacity))
  return `#${mixed.map(digits).join('')}`
}

function luminance(colour: string): number {
  const [red, green, blue] = channels(colour).map((channel) =>
    channel <= 10 ? channel / 255 / 12.92 : ((channel / 255 + 0.055) / 1.055) ** 2.4
  )
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

/** From 1 for equal colours to 21 for black on white; against several, the worst. */
export function contrast(colour: string, ...others: string[]): number {
  const own = luminance(colour) + 0.05
  const against = others.map((other) => luminance(other) + 0.05)
  return Math.min(...against.map((other) => Math.max(own, other) / Math.min(own, other)))
}

/** Whether white stands out better than black. */
export const isDark = (...colours: string[]) => contrast(WHITE, ...colours) > contrast(BLACK, ...colours)

/** The wished colour, made lighter or darker as far as it takes to tell it from the others: a text from its ground. */
export const apart = (wish: string, ...others: string[]) =>
  firstReadable(wish, isDark(...others) ? WHITE : BLACK, others)

/** A text's colour for lesser remarks: up to a third fainter, as long as it can be read. */
export const fainter = (text: string, ...grounds: string[]) =>
  firstReadable(over(text, grounds[0], 0.68), text, grounds)

function firstReadable(from: string, to: string, others: string[]): string {
  for (let step = 0; step < STEPS; step++) {
    const colour = over(to, from, step / STEPS)
    if (contrast(colour, ...others) >= READABLE) return colour
  }
  return to
}
