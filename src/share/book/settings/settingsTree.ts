/** What a viewer setting can hold: a text from the schema at first, a boolean or a number once edited. */
export type SettingValue = string | number | boolean | string[]

/** A group or a setting, as the design panel shows and edits it. */
export interface SettingsTreeNode {
  /** Names the editor that shows the node. */
  type: string
  key: string
  title: string
  desc: string
  isShow: boolean
  /** Never shown when true. */
  isHide?: boolean
  value?: SettingValue
  defaultValue?: SettingValue
  /** The values a choice offers, or the extensions a file setting accepts, joined by commas. */
  valueSource?: string
  /** The labels of these values, joined by commas. */
  valueLableSource?: string | Record<string, string>
  minValue?: number
  maxValue?: number
  /** Groups only: unfolded. */
  isShowComposite?: boolean
  childProperties?: SettingsTreeNode[]
}
