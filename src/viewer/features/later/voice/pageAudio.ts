import type { AssistantAudio, AssistantConfig } from '@share/book/blocks.ts'

export interface PageAudio {
  file: string
  /** A text file with what is said; empty without captions. */
  lrc: string
}

/** What is read aloud on a page, from 1. Pages name their audio by a key that need not be their own number. */
export function pageAudio({ Assistant }: AssistantConfig, page: number): PageAudio | null {
  const { mp3, Pages } = Assistant.Resources
  const key = Pages.pages[page - 1]?.mp3
  const audio: AssistantAudio | undefined = key === undefined ? undefined : mp3[key]
  return audio?.file ? audio : null
}
