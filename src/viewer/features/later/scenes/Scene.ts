import { element, media } from '../../../dom.ts'
import type { Stage } from '../../../stage/Stage.ts'
import { SCENES } from './index.ts'
import type { Painter } from './Painter.ts'

/** Everything moves slowly, and the book needs the time more. */
const FRAMES_PER_SECOND = 30
/** Backgrounds are soft: on large screens they are drawn smaller and stretched. */
const MOST_WIDTH = 1920
/** Where readers want nothing to move, the scene stands as it is after this many seconds. */
const STILL_TIME = 40

/** Draws the chosen scene behind the book. */
export class Scene {
  private readonly canvas = element('canvas', { class: 'fx-scene', 'aria-hidden': 'true' })
  private readonly context = this.canvas.getContext('2d')!
  private readonly calm = media('(prefers-reduced-motion: reduce)')
  private paint: Painter | null = null
  private request = 0
  private lastFrame = 0

  constructor(private readonly stage: Stage) {
    new ResizeObserver(() => this.fit()).observe(stage.background)
  }

  show(name: string) {
    const make = SCENES[name]
    this.paint = make?.() ?? null
    cancelAnimationFrame(this.request)
    if (!this.paint) return this.canvas.remove()
    this.stage.background.append(this.canvas)
    this.fit()
    if (!this.calm.matches) this.run()
  }

  private fit() {
    const { clientWidth: width, clientHeight: height } = this.stage.background
    const scale = Math.min(1, MOST_WIDTH / width)
    this.canvas.width = width * scale
    this.canvas.height = height * scale
    this.draw(this.calm.matches ? STILL_TIME : performance.now() / 1000)
  }

  private run() {
    this.request = requestAnimationFrame((now) => {
      if (now - this.lastFrame > 1000 / FRAMES_PER_SECOND - 4) {
        this.lastFrame = now
        this.draw(now / 1000)
      }
      this.run()
    })
  }

  private draw(time: number) {
    const { context, canvas, paint } = this
    if (!paint || !canvas.width) return
    context.setTransform(1, 0, 0, 1, 0, 0)
    context.globalAlpha = 1
    context.clearRect(0, 0, canvas.width, canvas.height)
    paint(context, time, canvas)
  }
}
