import type { Settings } from '../book/Settings.ts'

/** Few readers see more than this, and denser pages take several times the memory. */
const USUAL = 2.5
const MOST = 4
/** Pages drawn finer than the screen stop at this size: a dozen of them are kept ready. */
const MOST_PIXELS = 6_000_000

export const DENSITY_KEYS = ['highDefinitionConversion', 'canvasRender']

/** How many pixels are drawn to one of the page's measure. High definition uses all that the screen has. */
export const screenDensity = (settings: Settings) =>
  Math.min(settings.flag('highDefinitionConversion') ? MOST : USUAL, window.devicePixelRatio || 1)

/** Optimized pages are drawn twice as fine as the screen, so that they stay sharp while they bend and grow. */
export function pageDensity(settings: Settings, area: number): number {
  const screen = screenDensity(settings)
  if (!settings.flag('canvasRender')) return screen
  return Math.max(screen, Math.min(MOST, screen * 2, Math.sqrt(MOST_PIXELS / area)))
}
