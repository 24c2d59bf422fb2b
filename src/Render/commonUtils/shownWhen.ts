/** An entry of a menu, the ribbon or the like that isn't there in every edition or state. */
export interface Conditional {
  /** Without it the entry is always shown. */
  shownWhen?: () => boolean
}

export const onlyShown = <Entry extends Conditional>(entries: Entry[]) =>
  entries.filter((entry) => entry.shownWhen?.() ?? true)

/** A group of which nothing is shown leaves no dividing line behind. */
export const onlyShownGroups = <Entry extends Conditional>(groups: Entry[][]) =>
  groups.map(onlyShown).filter((group) => group.length)
