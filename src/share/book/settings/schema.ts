import { commonSettings } from './commonSettings.ts'
import { displayConfig } from './displayConfig.ts'
import { loadingSettings } from './loadingSettings.ts'
import { type GroupNode, outputForm, section, type SettingNode, toggle } from './nodes.ts'
import type { SettingsTreeNode } from './settingsTree.ts'
import { toolBarsSettings } from './toolBarsSettings.ts'

/** Every setting that a book's viewer understands. To add one, add its line to the table of its group. */
const mobileTemplateInfo = [
  { ...commonSettings, isShowComposite: true },
  loadingSettings,
  toolBarsSettings,
  displayConfig,
  section('htmlOutputSetting', outputForm('outputSetting')),
  section('AccessibilityButton', toggle('isAccessibilityButtonVisible', 'false', 'true,false'))
]

type Settings<Node> = Node extends GroupNode<infer Children> ? Settings<Children[number]> : Node
type Setting = Extract<Settings<(typeof mobileTemplateInfo)[number]>, SettingNode>

/** The viewer values that every book has. */
export type SettingValues = { [Node in Setting as Node['key']]: Node['value'] }
export type SettingKey = keyof SettingValues

/** A fresh settings tree; books and windows change theirs as they like. */
export const getSettingInfo = (): { setting: SettingsTreeNode[] } => ({
  setting: structuredClone(mobileTemplateInfo)
})
