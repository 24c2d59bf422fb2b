import type { Feature } from './index.ts'

/** The address follows the page, when the author wants it to; a page in the address is always gone to. */
export const addPageInAddress: Feature = (viewer) => {
  const { settings, turner } = viewer
  const follow = () => {
    if (settings.flag('updateURLForPage')) history.replaceState(history.state, '', `#p=${viewer.page}`)
  }
  turner.turned.on(follow)
  settings.follow(['updateURLForPage'], () => turner.spreads.length && follow())
  window.addEventListener('hashchange', () => {
    const page = Number(/[#&]p=(\d+)/.exec(location.hash)?.[1])
    if (page) turner.turnToPage(page)
  })
}
