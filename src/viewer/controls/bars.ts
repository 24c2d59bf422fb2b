import { element } from '../dom.ts'
import type { Bar } from '../skins/layouts.ts'

export function makeBar({ edge, floats }: Bar, groups: HTMLElement[]): HTMLElement {
  const bar = element('div', { class: 'fx-bar fx-on-bar', 'data-edge': edge }, ...groups)
  bar.classList.toggle('fx-rail', edge === 'start' || edge === 'end')
  bar.classList.toggle('fx-floating', floats)
  return bar
}

/** Whether a bar's groups, as they really are drawn, need more room than it has along its own axis. */
export function isCrowded(bar: HTMLElement): boolean {
  const [from, to] = bar.matches('.fx-rail') ? (['top', 'bottom'] as const) : (['left', 'right'] as const)
  const style = getComputedStyle(bar)
  const padding = (side: string) => parseFloat(style.getPropertyValue(`padding-${side}`))
  const room = bar.getBoundingClientRect()
  return [...bar.children].some((group) => {
    const box = group.getBoundingClientRect()
    // Half a pixel is rounding.
    const sticksOut = Math.max(room[from] + padding(from) - box[from], box[to] - room[to] + padding(to)) > 0.5
    return box.width > 0 && sticksOut
  })
}
