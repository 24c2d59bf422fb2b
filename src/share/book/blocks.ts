/** One page of a book. Paths are relative to the book folder. */
export interface LeafcastPage {
  /** The page image, or "none" for a page stored as a PDF. */
  l: string
  /** The thumbnail. */
  t: string
  w?: number
  h?: number
  /** The zipped one-page PDF of a page in high-definition text. */
  n?: string
  /** "none" for pages made from pictures. */
  p?: string
  /** While the protected preview shows scripts in place of `l` and `t`: how the pictures' names ended. */
  lS?: string
  tS?: string
}

/** An entry of the table of contents. */
export interface OutlineEntry {
  caption: string
  /** Counted from 1; a text when it was typed, empty when the entry opens an address. */
  page: number | string
  url: string
  level: number | string
  children: OutlineEntry[]
}

/** One viewer language: its name under `language`, and its texts by key. */
export interface ConfigLanguageEntry {
  language: string
  [textKey: string]: string
}

export interface PhoneNumber {
  label: string
  number: string
}

/** `index` counts from 0 and names files/search/text_position[index + 1].js; -1: the page has no text. */
export interface SearchPage {
  index: number
}

export interface StaticAd {
  haveAd: boolean
  adPosition: number
  adHeight: number
  interval: number
  data: unknown[]
}

export interface ZideByAudio {
  audioType: number
  audioFile: string
  showPlayer: boolean
  items: unknown[]
}

/** The figure that reads the book aloud: 0 the female, 1 the male character, null none. */
export interface Spirit {
  title: string
  type: number | null
}

export interface AssistantAudio {
  file: string
  /** A text file with what is said; empty without captions. */
  lrc: string
}

export interface AssistantConfig {
  spirit: Spirit
  Assistant: {
    PageMode: 'single'
    /** Pauses in milliseconds; `playMode` 0 turns the page after its audio, 1 leaves that to the reader. */
    PlayInfo: {
      playMode: number
      defaultPauseTimeWhenFinished: number
      defaultPauseTimeWhenEmpty: number
    }
    Resources: {
      mp3: Record<string, AssistantAudio>
      /** Per page the key of its audio in `mp3`. */
      Pages: { totalCount: number; pages: ({ mp3: string } | null)[] }
    }
  }
}
