import type { Settings } from '../book/Settings.ts'
import { Signal } from '../Signal.ts'
import { layoutOf, PLAIN_LAYOUT, type Layout } from './layouts.ts'

const ROOMY = '(min-width: 560px) and (min-height: 400px)'

export const templateLayout = (settings: Settings) => layoutOf(settings.text('BookTemplateName'))

/**
 * The layout in force: the template's own where there is room for it, the plain one on phones and in small frames.
 * A template's sheet tells the two apart by the classes fx-roomy and fx-compact.
 */
export class Skin {
  private readonly changed = new Signal()
  layout = PLAIN_LAYOUT

  constructor(root: HTMLElement, settings: Settings, isPhone: boolean) {
    const room = matchMedia(ROOMY)
    const choose = () => {
      const isRoomy = room.matches && !isPhone
      this.layout = isRoomy ? templateLayout(settings) : PLAIN_LAYOUT
      root.classList.toggle('fx-roomy', isRoomy)
      root.classList.toggle('fx-compact', !isRoomy)
      root.classList.toggle('fx-open-desk', this.hasOpenDesk)
      root.classList.toggle('fx-cards', this.layout.cards)
      this.changed.emit()
    }
    if (!isPhone) room.addEventListener('change', choose)
    choose()
  }

  /** Nothing marks the edge of the desk, so the pages mustn't be cut off there. */
  get hasOpenDesk() {
    return this.layout.cards || this.layout.bars.some(({ floats }) => floats)
  }

  /** Runs `apply` now and whenever another layout comes into force. */
  follow(apply: (layout: Layout) => void) {
    this.changed.on(() => apply(this.layout))
    apply(this.layout)
  }
}
