/** A colour ("#rrggbb", with or without two digits of its own opacity) at an opacity from 0 to 1. */
export function translucent(colour: string, opacity: number): string {
  const digits = Math.round(Math.min(1, Math.max(0, opacity)) * 255)
  return colour.slice(0, 7) + digits.toString(16).padStart(2, '0')
}

/** Whether a colour needs light behind it to be read. */
export function isDark(colour: string): boolean {
  const [red, green, blue] = [1, 3, 5].map((start) => parseInt(colour.slice(start, start + 2), 16))
  return red * 0.3 + green * 0.59 + blue * 0.11 < 128
}
