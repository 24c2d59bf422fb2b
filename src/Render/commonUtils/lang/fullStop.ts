import { i18n } from './i18n.ts'

const FULL_STOPS: Record<string, string> = { ja: '。', 'zh-CN': '。', 'zh-tc': '。', hi: '।', th: '' }

/** Ends a sentence whose last words are a link or an address. */
export const fullStop = () => FULL_STOPS[i18n.locale] ?? '.'
