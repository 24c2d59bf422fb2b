import type { Settings } from './Settings.ts'

/** The page that the address names, as #p=5; 0 for none. */
export const pageInHash = () => Number(/[#&]p=(\d+)/.exec(location.hash)?.[1] ?? 0)

/** The same, or as ?pageIndex=5. */
export const pageInAddress = () =>
  Math.max(0, Math.floor(Number(new URLSearchParams(location.search).get('pageIndex')))) || pageInHash()

/** With "%5%" for the home address, the book begins at that page; 0 for any other address. */
export const homePage = (settings: Settings) =>
  Number(/^%(\d+)%$/.exec(settings.text('HomeURL', '%1%').trim())?.[1] ?? 0)
