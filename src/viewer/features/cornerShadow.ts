import type { Feature } from './index.ts'

/** How far the shadow reaches over the page, as a share of its width. */
const REACH = 0.55

/** A soft shadow at the top left of the open book, as if something stood between it and the light. */
export const addCornerShadow: Feature = (viewer) => {
  const { settings, surfaces, layout } = viewer
  settings.follow(['ShowTopLeftShadow'], () => viewer.repaint())
  surfaces.decorate((context, _page, { width, height }, side) => {
    if (!settings.flag('ShowTopLeftShadow') || (layout.twoPages && side === 'right')) return
    const shadow = context.createRadialGradient(0, 0, 0, 0, 0, width * REACH)
    shadow.addColorStop(0, 'rgba(20, 22, 28, .26)')
    shadow.addColorStop(0.5, 'rgba(20, 22, 28, .07)')
    shadow.addColorStop(1, 'rgba(20, 22, 28, 0)')
    context.fillStyle = shadow
    context.fillRect(0, 0, width, height)
  })
}
