import type { Settings } from '../book/Settings.ts'
import type { Texts } from '../book/Texts.ts'
import { element } from '../dom.ts'
import type { Stage } from '../stage/Stage.ts'
import { HELD_PACE, type Direction, type PageTurner } from '../turn/PageTurner.ts'
import { icon } from './icons.ts'

const COLOURS = {
  '--arrow': 'zideShortcutButtonColor',
  '--arrow-hover': 'zideShortcutButtonHoverColor',
  '--arrow-field': 'zideShortcutButtonBackgroundColor',
  '--arrow-field-hover': 'zideShortcutButtonHoverBackgroundColor'
}

/** How long a button is held before it leafs on. */
const HELD_PAUSE = 420

/** The round buttons beside the book. Held down, they leaf through it. */
export class PageButtons {
  private timer = 0

  constructor(
    private readonly stage: Stage,
    private readonly turner: PageTurner,
    private readonly settings: Settings,
    private readonly texts: Texts,
    isPhone: boolean
  ) {
    const before = this.button('left')
    const after = this.button('right')
    const show = () => {
      const { boundAtTop } = turner.restingFrame
      before.hidden = !turner.canTurn(this.directionOf('left'))
      after.hidden = !turner.canTurn(this.directionOf('right'))
      stage.desk.classList.toggle('fx-upright', boundAtTop)
    }
    turner.turned.on(show)
    const setting = isPhone ? 'phoneZideShortcutButton' : 'flipshortcutbutton'
    settings.follow([setting, 'showGotoButtonsAtFirst'], () => {
      const isShown = settings.flag(setting, !isPhone) || (isPhone && settings.flag('showGotoButtonsAtFirst'))
      stage.desk.classList.toggle('fx-without-arrows', !isShown)
    })
    settings.follow(Object.values(COLOURS), () => {
      for (const [property, key] of Object.entries(COLOURS)) {
        const colour = settings.colour(key)
        if (colour) stage.desk.style.setProperty(property, colour)
        else stage.desk.style.removeProperty(property)
      }
    })
    stage.desk.append(before, after)
  }

  private directionOf(side: 'left' | 'right'): Direction {
    return this.turner.sideOf(1) === side ? 1 : -1
  }

  private button(side: 'left' | 'right'): HTMLButtonElement {
    const button = element(
      'button',
      {
        type: 'button',
        class: `fx-arrow fx-${side} fx-control`,
        pointerdown: () => this.hold(side),
        pointerup: () => this.letGo(),
        pointerleave: () => this.letGo(),
        click: (event: MouseEvent) => {
          // The pointer has turned the page when it went down; keys and screen readers only click.
          if (!event.detail) this.turner.turn(this.directionOf(side))
        }
      },
      icon(side === 'left' ? 'previous' : 'next')
    )
    const name = () => {
      const text = this.directionOf(side) > 0 ? 'btnNextPage' : 'btnPrePage'
      button.setAttribute('aria-label', this.texts.get(text))
    }
    name()
    this.texts.changed.on(name)
    return button
  }

  private hold(side: 'left' | 'right') {
    const direction = this.directionOf(side)
    this.turner.turn(direction)
    if (!this.settings.flag('supportSerialsZide', true)) return
    const again = () => {
      this.turner.turn(direction)
      this.timer = window.setTimeout(again, HELD_PACE)
    }
    this.timer = window.setTimeout(again, HELD_PAUSE)
  }

  private letGo() {
    clearTimeout(this.timer)
  }
}
