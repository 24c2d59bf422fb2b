import { element } from '../dom.ts'
import { clamp } from '../turn/geometry.ts'

const GAP = 8
/** Menus write their names out, and links show theirs only where the author wants it. */
const SILENT = '.fx-menu *, [aria-expanded=true], .fx-viewer:not(.fx-hinting) .fx-link'

/** Shows the `data-tip` of whatever the mouse or the keyboard is on: above it, or below, and inside the window. */
export class Tips {
  private readonly tip = element('div', { class: 'fx-tip fx-on-tip', 'aria-hidden': 'true', dir: 'auto' })
  private owner: HTMLElement | null = null

  constructor(private readonly root: HTMLElement) {
    root.addEventListener('pointerover', ({ target, pointerType }) => {
      if (pointerType === 'mouse') this.show(target as Element)
    })
    root.addEventListener('focusin', ({ target }) => {
      if ((target as Element).matches(':focus-visible')) this.show(target as Element)
    })
    for (const name of ['pointerleave', 'pointerdown', 'focusout', 'keydown', 'wheel'])
      root.addEventListener(name, () => this.hide(), { passive: true })
  }

  private show(target: Element) {
    const owner = target.closest<HTMLElement>('[data-tip]')
    if (owner === this.owner) return
    this.hide()
    if (!owner?.dataset.tip || owner.matches(SILENT)) return
    this.owner = owner
    this.tip.textContent = owner.dataset.tip
    this.root.append(this.tip)
    this.place(owner.getBoundingClientRect())
  }

  private place({ left, top, bottom, width }: DOMRect) {
    const { offsetWidth, offsetHeight, style } = this.tip
    const above = top - GAP - offsetHeight
    const x = clamp(left + (width - offsetWidth) / 2, GAP, innerWidth - GAP - offsetWidth)
    const y = Math.min(above >= GAP ? above : bottom + GAP, innerHeight - GAP - offsetHeight)
    style.transform = `translate(${Math.round(x)}px, ${Math.round(y)}px)`
  }

  private hide() {
    this.owner = null
    this.tip.remove()
  }
}
