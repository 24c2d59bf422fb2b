import type { FileKey } from '../fileSettings.ts'
import type { SettingsTreeNode, SettingValue } from './settingsTree.ts'

/** A setting whose key and value type the compiler knows, so that the type of a book's values follows from the tables. */
export interface SettingNode<
  Key extends string = string,
  Value extends SettingValue = SettingValue
> extends SettingsTreeNode {
  key: Key
  value: Value
}

export interface GroupNode<
  Children extends SettingsTreeNode[] = SettingsTreeNode[]
> extends SettingsTreeNode {
  childProperties: Children
}

/** What a node of the tables may add or replace. */
type Extras = Omit<Partial<SettingsTreeNode>, 'key' | 'value'>

const setting = <Key extends string, Value extends SettingValue>(
  type: string,
  key: Key,
  value: Value,
  extras: Extras = {}
): SettingNode<Key, Value> => ({
  type,
  key,
  title: '',
  desc: '',
  value,
  defaultValue: value,
  isShow: true,
  ...extras
})

const grouping = <Children extends SettingsTreeNode[]>(
  type: string,
  key: string,
  isShowComposite: boolean,
  childProperties: Children
): GroupNode<Children> => ({ type, key, title: '', desc: '', isShow: true, isShowComposite, childProperties })

/** A top-level group: its own settings come first, then its nested groups. */
export const section = <Children extends SettingsTreeNode[]>(key: string, ...children: Children) =>
  grouping('pt_composite', key, false, children)

/** A group inside a section. Groups don't nest further. */
export const group = <Children extends SettingNode[]>(key: string, ...children: Children) =>
  grouping('ptComposite', key, true, children)

export const number = <Key extends string>(
  key: Key,
  value: string | number,
  defaultValue: string | number = value
) => setting('ptNumber', key, value, { defaultValue, minValue: 0, maxValue: 0 })

export const colour = <Key extends string>(key: Key, value = '') => setting('ptColor', key, value)

export const text = <Key extends string>(key: Key, value = '', extras?: Extras) =>
  setting('ptText', key, value, extras)

/** One of several values; the labels are the values themselves unless given. */
export const choice = <Key extends string>(key: Key, value: string, values: string, labels = values) =>
  setting('ptList', key, value, { valueSource: values, valueLableSource: labels })

/** A switch: a text at first, a boolean once edited. */
export const toggle = <Key extends string>(key: Key, value: string, values: string, extras?: Extras) =>
  setting<Key, string | boolean>('ptBool', key, value, {
    valueSource: values,
    valueLableSource: values,
    ...extras
  })

/** A file of the book: its path inside the book folder, empty for none. */
export const file = <Key extends FileKey>(key: Key, extensions: string) =>
  setting('ptFile', key, '' as string, { valueSource: extensions, valueLableSource: extensions })

/** A row that opens an editor of its own, named by the key. */
export const form = <Key extends string>(key: Key) => setting('ptFormOther', key, '' as string)

export const buttonOrder = <Key extends string>(
  key: Key,
  value: string[],
  valueLableSource: Record<string, string>
) => setting('ptFormOther', key, value, { valueLableSource })

export const aboutForm = <Key extends string>(key: Key) => setting('ptFormContactabout', key, '' as string)

export const outputForm = <Key extends string>(key: Key) => setting('ptOutputsetting', key, '' as string)
