import { commonSettings } from './commonSettings'
import { displayConfig } from './displayConfig'
import { loadingSettings } from './loadingSettings'
import { type GroupNode, outputForm, section, type SettingNode, toggle } from './nodes'
import type { SettingsTreeNode } from './settingsTree'
import { toolBarsSettings } from './toolBarsSettings'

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
