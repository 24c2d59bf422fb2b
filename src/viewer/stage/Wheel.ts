import type { PageTurner } from '../turn/PageTurner.ts'
import type { Stage } from './Stage.ts'
import type { Zoom } from './Zoom.ts'

/** A notch of a mouse wheel counts about 100; touch pads send many small steps. */
const STEP = 60
const PACE = 260
const SERIAL_PACE = 110

export interface WheelRules {
  turnsPages: boolean
  turnsSerially: boolean
}

/** The wheel turns pages; with Ctrl, or by two fingers on a touch pad, it zooms; on an enlarged page it moves about. */
export class Wheel {
  private gathered = 0
  private lastTurn = 0
  private lastEvent = 0

  constructor(
    private readonly stage: Stage,
    private readonly turner: PageTurner,
    private readonly zoom: Zoom,
    private readonly rules: WheelRules
  ) {
    stage.desk.addEventListener('wheel', (event) => this.rolled(event), { passive: false })
  }

  private rolled(event: WheelEvent) {
    event.preventDefault()
    const unit = event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? 1 : 32
    const [x, y] = [event.deltaX * unit, event.deltaY * unit]
    if (event.ctrlKey) {
      const { left, top } = this.stage.desk.getBoundingClientRect()
      return this.zoom.to(this.zoom.scale * Math.exp(-y / 300), {
        x: event.clientX - left,
        y: event.clientY - top
      })
    }
    if (this.zoom.isActive) return this.zoom.move(-x, -y)
    if (this.rules.turnsPages) this.turn(Math.abs(x) > Math.abs(y) ? x : y, event.timeStamp)
  }

  private turn(way: number, now: number) {
    if (now - this.lastEvent > 200 || way * this.gathered < 0) this.gathered = 0
    this.lastEvent = now
    this.gathered += way
    const pace = this.rules.turnsSerially ? SERIAL_PACE : PACE
    if (Math.abs(this.gathered) < STEP || now - this.lastTurn < pace) return
    this.turner.turn(this.gathered > 0 ? 1 : -1)
    this.gathered = 0
    this.lastTurn = now
  }
}
