import type { Conditional } from '@render/commonUtils/shownWhen.ts'

export interface MenuEntry extends Conditional {
  label: () => string
  /** Runs after the menus have closed. */
  run?: () => unknown
  /** The entries of a list that opens beside this one, read each time it opens. */
  list?: () => MenuEntry[] | Promise<MenuEntry[]>
  /** A longer list scrolls; without a number it may fill the window's height. */
  listRows?: number
  /** Shown when the pointer rests on the entry. */
  tip?: string
  isChecked?: () => boolean
  /** A choice whose effect is seen at once leaves its menu open. */
  staysOpen?: boolean
}

export interface Menu {
  name: string
  title: () => string
  /** A line stands between the groups. */
  groups: MenuEntry[][]
}
