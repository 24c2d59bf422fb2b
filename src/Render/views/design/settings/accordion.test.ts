import type { SettingsTreeNode } from '@share/book/settings/settingsTree.ts'
import { expect, test } from 'vitest'
import { clickGroup } from './accordion.ts'

test.each([
  ['o--', 1, false, '-o-'],
  ['o--', 0, false, '---'],
  ['ooo', 1, false, '-o-'],
  ['oo-', 1, false, '---'],
  ['oo-', 2, true, 'ooo'],
  ['ooo', 0, true, '-oo']
])('groups %s, a click on number %i (searching: %s) give %s', (before, clicked, isSearching, after) => {
  const groups = [...before].map((state) => ({ isShowComposite: state === 'o' }) as SettingsTreeNode)
  clickGroup(groups, groups[clicked], isSearching)
  expect(groups.map((group) => (group.isShowComposite ? 'o' : '-')).join('')).toBe(after)
})
