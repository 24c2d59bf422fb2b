import { expect, test } from 'vitest'
import { settleNumber } from './numberRules.ts'
import { getSettingInfo, type SettingKey } from './schema.ts'
import {
  changeSettingsLang,
  dealSearchSetting,
  setUserConfig,
  type SettingsTreeNode,
  type SettingValue
} from './settingsTree.ts'
import { getDefaultSettingObj, getSettings, toTreeValues } from './settingValues.ts'

const leavesOf = (nodes: SettingsTreeNode[]): SettingsTreeNode[] =>
  nodes.flatMap((node) => (node.childProperties ? leavesOf(node.childProperties) : [node]))
const leaf = (key: SettingKey, tree = getSettingInfo().setting) =>
  leavesOf(tree).find((node) => node.key === key)!

test('the tree is two levels of groups with each setting once, and only the first section open', () => {
  const tree = getSettingInfo().setting
  expect(tree.map((section) => section.isShowComposite)).toEqual([true, false, false, false, false, false])
  const keys = leavesOf(tree).map((node) => node.key)
  expect(new Set(keys).size).toBe(keys.length)
  for (const section of tree) {
    const kinds = section.childProperties!.map((child) => (child.childProperties ? 'group' : 'setting'))
    expect(kinds.join(), section.key).toMatch(/^(setting,?)*(group,?)*$/)
  }
})

test('what one book does to its settings stays out of the next', () => {
  const tree = getSettingInfo().setting
  ;(leaf('buttonsSortXML', tree).value as string[]).reverse()
  tree.forEach((section) => setUserConfig(section, 'toolbarColor', '#000000'))
  expect(getSettings(tree)).toMatchObject({ toolbarColor: '#000000' })
  const fresh = getDefaultSettingObj()
  expect(fresh.toolbarColor).toBe('#444444')
  expect(fresh.buttonsSortXML).toHaveLength(21)
  expect([fresh.buttonsSortXML[0], fresh.buttonsSortXML.at(-1)]).toEqual(['thumb', 'doublesinglepage'])
})

test.each<[SettingKey, SettingValue, SettingValue]>([
  ['backgroundOpacity', 1, 100],
  ['backgroundOpacity', 0.55, 55],
  ['backgroundOpacity', '100', '100'],
  ['autoPlayLoopCount', 3, '3'],
  ['loadingCaption', {} as SettingValue, ''],
  ['isAccessibilityButtonVisible', 'True', 'true'],
  ['isAccessibilityButtonVisible', 'yes', 'false']
])('%s %j enters a book as %j', (key, value, expected) => {
  const node = { ...leaf(key), value }
  expect(getSettings([node])).toEqual({ [key]: expected })
})

test.each([0, 1, 50, 55, 99, 100, '100'])(
  'a background opacity of %j survives loading and saving',
  (percent) => {
    const { backgroundOpacity } = toTreeValues({ backgroundOpacity: percent })
    expect(getSettings([{ ...leaf('backgroundOpacity'), value: backgroundOpacity }])).toEqual({
      backgroundOpacity: percent
    })
  }
)

test('searching shows matching settings with their groups open', () => {
  const tree = getSettingInfo().setting
  tree.forEach((section) => changeSettingsLang(section, (path) => path))
  expect(leaf('ZoomMapVisible', tree).title).toBe('settingZoomMapVisible.title')

  dealSearchSetting(tree, 'zoommap')
  expect(
    leavesOf(tree)
      .filter((node) => node.isShow)
      .map((node) => node.key)
  ).toEqual(['ZoomMapVisible'])
  expect(tree.filter((section) => section.isShow).map((section) => section.key)).toEqual(['ToolBarsSettings'])

  // A setting that is edited in a popup has no row, but still leads to its group.
  dealSearchSetting(tree, 'domainaccess')
  expect(tree.filter((section) => section.isShow).map((section) => section.key)).toEqual(['DisplayConfig'])

  dealSearchSetting(tree, 'zoommap')
  expect(() => dealSearchSetting(tree, '(')).toThrow()
  expect(leavesOf(tree).filter((node) => node.isShow)).toHaveLength(1)

  dealSearchSetting(tree, '')
  expect(leavesOf(tree).every((node) => node.isShow)).toBe(true)
  expect(tree.filter((section) => section.isShowComposite)).toEqual([tree[0]])
})

test.each<[SettingKey, SettingValue, SettingValue]>([
  ['ToolBarAlpha', 0.555, 1],
  ['ToolBarAlpha', 0.55, 0.55],
  ['BackgroundSoundLoop', -2, -1],
  ['autoPlayLoopCount', -1, -1],
  ['topMargin', '', 0],
  ['logoHeight', '', 40],
  ['cornerRound', 17, 8],
  ['cornerRound', 16, 16],
  ['logoFixWidth', -5, 50],
  ['flippingTime', 1.255, 0.6],
  ['watermarkSpacing', 12345, 12345],
  ['watermarkHeight', 'auto', 'auto']
])('leaving the box of %s at %j settles it at %j', (key, value, expected) => {
  expect(settleNumber({ ...leaf(key), value })).toBe(expected)
})
