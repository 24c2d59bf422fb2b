import { element } from '@viewer/dom.ts'
import { drawCloseUp } from '@viewer/pages/closeUp.ts'
import type { PageSurface } from '@viewer/pages/PageSurface.ts'
import { cornerOf } from '@viewer/turn/BookFrame.ts'
import type { Point } from '@viewer/turn/geometry.ts'
import { sidesOf } from '@viewer/turn/spreads.ts'
import type { Viewer } from '@viewer/Viewer.ts'

const POWER = 2.4
/** Across the glass, in pixels. */
const SIZE = 260
const SIZE_ON_PHONES = 190

/** A round glass over the pages, which shows them in all their detail. */
export class Magnifier {
  private readonly size: number
  private readonly density = Math.min(2, devicePixelRatio || 1)
  private readonly glass = element('canvas', { class: 'fx-glass', 'aria-hidden': 'true' })
  private readonly context = this.glass.getContext('2d')!
  private readonly field = element(
    'div',
    {
      class: 'fx-glass-field fx-control',
      pointermove: (event: PointerEvent) => this.follow(event),
      pointerdown: (event: PointerEvent) => this.follow(event),
      pointerleave: () => (this.glass.hidden = true)
    },
    this.glass
  )
  private pages: PageSurface[] = []
  private readonly stopFollowing: (() => void)[]
  private at: Point | null = null

  constructor(private readonly viewer: Viewer) {
    this.size = viewer.isPhone ? SIZE_ON_PHONES : SIZE
    this.glass.width = this.glass.height = this.size * this.density
    this.glass.style.width = this.glass.style.height = `${this.size}px`
    this.glass.hidden = true
    viewer.stage.desk.append(this.field)
    this.stopFollowing = [
      viewer.zoom.changed.on(() => this.draw()),
      viewer.turner.settled.on(() => void this.load()),
      viewer.lock.opened.on(() => void this.load())
    ]
    void this.load()
  }

  remove() {
    for (const stop of this.stopFollowing) stop()
    this.field.remove()
    this.forget()
  }

  private forget() {
    for (const page of this.pages) page.free()
    this.pages = []
  }

  private async load() {
    const { turner, files, surfaces, zoom } = this.viewer
    const { spread } = turner
    this.forget()
    for (const { page, side } of sidesOf(spread)) {
      const closeUp = await drawCloseUp(files, surfaces.look, { page, side }, POWER * zoom.scale)
      if (turner.spread !== spread || !this.field.isConnected) return closeUp?.free()
      if (closeUp) this.pages.push(closeUp)
    }
    this.draw()
  }

  private follow(event: PointerEvent) {
    const { left, top } = this.field.getBoundingClientRect()
    this.at = { x: event.clientX - left, y: event.clientY - top }
    this.glass.hidden = false
    // A finger would hide what it points at.
    const above = event.pointerType === 'mouse' ? 0 : this.size * 0.65
    this.glass.style.transform = `translate(${this.at.x - this.size / 2}px, ${this.at.y - this.size / 2 - above}px)`
    this.draw()
  }

  private draw() {
    if (!this.at || this.glass.hidden) return
    const { context, size, density, viewer } = this
    const { turner, zoom } = viewer
    const frame = turner.restingFrame
    const point = zoom.toStage(this.at)
    const power = POWER * zoom.scale
    context.setTransform(density, 0, 0, density, 0, 0)
    context.fillStyle = '#3a3c41'
    context.fillRect(0, 0, size, size)
    context.imageSmoothingQuality = 'high'
    context.translate(size / 2, size / 2)
    context.scale(power, power)
    context.translate(-point.x, -point.y)
    for (const { canvas, side } of this.pages) {
      const { x, y } = cornerOf(frame, side)
      context.drawImage(canvas, x, y, frame.pageWidth, frame.pageHeight)
    }
  }
}
