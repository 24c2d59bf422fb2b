/** Brings a typed whole number between its bounds. An empty text counts as 0; any other text is dropped. */
export function clampDigits(text: string, least: number, most: number): string {
  if (!/^\d*$/.test(text)) return ''
  return String(Math.min(most, Math.max(least, Number(text))))
}
