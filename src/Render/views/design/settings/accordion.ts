import type { SettingsTreeNode } from '@share/book/settings/settingsTree.ts'

export const countOpen = (groups: SettingsTreeNode[]) =>
  groups.filter((group) => group.isShowComposite).length

export function setAllOpen(groups: SettingsTreeNode[], isOpen: boolean) {
  for (const group of groups) group.isShowComposite = isOpen
}

/** A click on a group's title leaves at most that group open. Among search results each group goes by itself. */
export function clickGroup(groups: SettingsTreeNode[], clicked: SettingsTreeNode, isSearching: boolean) {
  clicked.isShowComposite = !clicked.isShowComposite
  if (isSearching) return
  const staysOpen = clicked.isShowComposite || countOpen(groups) > 1
  setAllOpen(groups, false)
  clicked.isShowComposite = staysOpen
}
