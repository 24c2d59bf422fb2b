import {
  TEMPLATE_PART_KEYS,
  type MyTemplateEntry,
  type TemplatePart,
  type TemplatePartKey
} from '@share/moduleTypes/myTemplate.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { showMessage } from '@render/components/messages/showMessage.ts'

const LABELS: Record<TemplatePartKey, string[]> = {
  template: ['saveTemplate.template'],
  TSS: ['saveTemplate.theme', 'saveTemplate.scene', 'saveTemplate.settings'],
  TOC: ['saveTemplate.TOC'],
  bookmark: ['saveTemplate.bookmark'],
  language: ['saveTemplate.multiLanguage'],
  password: ['saveTemplate.password'],
  voiceAssistant: ['saveTemplate.voiceAssistant'],
  editorFolder: ['v2021_11_11.edit']
}

const translateLabel = (key: TemplatePartKey) => LABELS[key].map((text) => i18n.t(text)).join(' & ')

const part = (key: TemplatePartKey, checked: boolean): TemplatePart => ({
  key,
  name: translateLabel(key),
  checked
})

/** A new template starts with the book's look alone. */
export const freshParts = () =>
  TEMPLATE_PART_KEYS.map((key) => part(key, key === 'template' || key === 'TSS'))

/** The parts that a saved template offers, as far as this program knows them. */
export const offeredParts = ({ configList }: MyTemplateEntry) =>
  configList
    .filter(({ key, checked }) => checked && TEMPLATE_PART_KEYS.includes(key))
    .map(({ key }) => part(key, true))

/** Warns when no part is checked. */
export function checkParts(parts: TemplatePart[]): boolean {
  const hasPart = parts.some(({ checked }) => checked)
  if (!hasPart) showMessage({ type: 'warning', message: i18n.t('message.noCheckedConfig') })
  return hasPart
}
