import type { PageTurner } from '../turn/PageTurner.ts'
import { filmInUse } from './playersInUse.ts'
import type { Stage } from './Stage.ts'
import { WheelSteps } from './WheelSteps.ts'
import type { Zoom } from './Zoom.ts'

export interface WheelRules {
  turnsPages: boolean
  turnsSerially: boolean
}

/**
 * The wheel turns pages, unless a film is playing; with Ctrl, or by two fingers on a touch pad, it zooms; on an enlarged
 * page it moves about.
 */
export class Wheel {
  private readonly steps = new WheelSteps()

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
    if (!this.rules.turnsPages || filmInUse()) return
    const sideways = this.turner.sideOf(1) === 'right' ? x : -x
    const way = Math.abs(x) > Math.abs(y) ? sideways : y
    const direction = this.steps.take(way, event.timeStamp, this.rules.turnsSerially)
    if (direction) this.turner.turn(direction)
  }
}
