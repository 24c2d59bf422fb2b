import { getSettingInfo } from '@share/book/settings/schema.ts'
import type { SettingsTreeNode } from '@share/book/settings/settingsTree.ts'
import { expect, it } from 'vitest'
import { SCENES } from './index.ts'

it('draws every scene that a book can choose', () => {
  const settings = (node: SettingsTreeNode): SettingsTreeNode[] =>
    node.childProperties?.flatMap(settings) ?? [node]
  const choice = getSettingInfo()
    .setting.flatMap(settings)
    .find(({ key }) => key === 'backgroundScene')
  expect(['None', ...Object.keys(SCENES)]).toEqual(choice!.valueSource!.split(','))
})
