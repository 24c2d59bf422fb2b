import { element } from '../dom.ts'
import type { Stage } from '../stage/Stage.ts'

const SHOWN_FOR = 2200

/** One short message at a time over the book; screen readers hear it too. */
export class Notice {
  private readonly text = element('p', { class: 'fx-notice', role: 'status' })
  private timer = 0

  constructor(stage: Stage) {
    stage.root.append(this.text)
  }

  show(message: string) {
    this.text.textContent = message
    this.text.classList.add('fx-shown')
    clearTimeout(this.timer)
    this.timer = window.setTimeout(() => this.text.classList.remove('fx-shown'), SHOWN_FOR)
  }
}
