import type { BMTConfig } from '@share/book/BMTConfig'

/** The form in which the preview shows the book: in a browser window, on a phone or on a tablet. */
export type ViewType = 'PC' | 'PHONE' | 'PAD'

/** What the book in the preview takes without being loaded again. It answers "setting" alone, with a bare boolean. */
export type PreviewMessage =
  | { module: 'setting'; key: string; value: unknown }
  | { module: 'bmtConfig'; key: 'bmtConfig'; value: BMTConfig }
  | { module: 'scene'; key: 'backgroundScene'; value: string }
  | { module: 'changePage'; page: number }
  | { module: 'storage'; key: string }
  | { module: 'stopAudio' }
