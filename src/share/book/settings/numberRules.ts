import type { SettingKey } from './schema.ts'
import type { SettingsTreeNode } from './settingsTree.ts'

interface NumberRule {
  keys: SettingKey[]
  accepts: (entry: string) => boolean
}

const matches = (pattern: RegExp) => (entry: string) => pattern.test(entry)
const isUpTo = (limit: number) => (entry: string) => Number(entry) >= 0 && Number(entry) <= limit

/** What the design panel takes as an entry. Settings that stand in no list take any number. */
const NUMBER_RULES: Record<string, NumberRule> = {
  numType_opacity: {
    keys: ['backgroundOpacity', 'ToolBarAlpha', 'LeftShadowAlpha', 'RightShadowAlpha'],
    accepts: matches(/^(0\.?\d{0,2}|1(\.0)?)$/)
  },
  numType_sound: { keys: ['BackgroundSoundLoop', 'autoPlayLoopCount'], accepts: matches(/^(-1|\d{1,4})$/) },
  numType_searchChar: { keys: ['leastSearchChar', 'loadingCaptionFontSize'], accepts: matches(/^[1-9]\d?$/) },
  zero2sixteen: { keys: ['cornerRound'], accepts: isUpTo(16) },
  zero2hundred: { keys: ['bgSoundVol'], accepts: isUpTo(100) },
  numType_Length: {
    keys: [
      'logoHeight',
      'logoFixWidth',
      'logoFixHeight',
      'loadingPictureHeight',
      'maxWidthToSmallMode',
      'maxHeightToSmallMode',
      'defaultZoomWidth',
      'LeftShadowWidth',
      'RightShadowWidth',
      'hardCoverBorderWidth',
      'maxZoomWidth',
      'bgMRotation'
    ],
    accepts: matches(/^\d{1,4}$/)
  },
  numType_Margin: {
    keys: ['topMargin', 'bottomMargin', 'leftMargin', 'rightMargin', 'logoPadding', 'logoTop'],
    accepts: matches(/^-?\d{0,4}$/)
  },
  numType_time: {
    keys: ['flippingTime', 'loadingDisplayTime', 'autoPlayDuration'],
    accepts: matches(/^\d+(\.\d{1,2})?$/)
  }
}

/** What a number setting holds once its box is left: the entry as a number, or its default for an invalid one. */
export function settleNumber({ key, value, defaultValue }: SettingsTreeNode) {
  if (key === 'watermarkHeight') return value
  const rule = Object.values(NUMBER_RULES).find(({ keys }) => keys.includes(key as SettingKey))
  const isValid = Number.isFinite(Number(value)) && (!rule || rule.accepts(String(value)))
  return Number(isValid ? value : defaultValue)
}
