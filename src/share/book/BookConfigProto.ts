import type {
  AssistantConfig,
  ConfigLanguageEntry,
  LeafcastPage,
  OutlineEntry,
  PhoneNumber,
  SearchPage,
  StaticAd,
  ZideByAudio
} from './blocks.ts'
import { BMTConfig } from './BMTConfig.ts'
import { type BookConfig, newBookConfig } from './BookConfig.ts'
import { BookDownloadConfigClass } from './BookDownloadConfigClass.ts'
import type { BookLoadingConfig } from './BookLoadingConfig.ts'

/** A whole book apart from its files: what javascript/config.js holds. */
export class BookConfigProto {
  staticAd: StaticAd = { haveAd: false, adPosition: 0, adHeight: 60, interval: 3000, data: [] }
  videoList: unknown[] = []
  slideshow: unknown[] = []
  bookPlugin: object | null = null
  zideByAudio: ZideByAudio = { audioType: 0, audioFile: '', showPlayer: false, items: [] }
  bookConfig: BookConfig = newBookConfig()
  leafcast_pages: LeafcastPage[] = []
  /** The table of contents. */
  ols: OutlineEntry[] = []
  bmtConfig = new BMTConfig()
  /** The viewer languages; the first is the viewer's default. */
  language: ConfigLanguageEntry[] = []
  phoneNumber: PhoneNumber[] = []
  downloadconfig = new BookDownloadConfigClass()
  search_pages: SearchPage[] = []
  assistantConfig?: AssistantConfig
  /** Reader accounts: user name to check value. */
  userList?: Record<string, string>
  /** What the multimedia editor knows of each page, by the page's position from 0 as text. */
  pages_information?: Record<string, unknown>
  /** Derived from `bookConfig` whenever config.js is written. */
  loadingConfig?: BookLoadingConfig
}
