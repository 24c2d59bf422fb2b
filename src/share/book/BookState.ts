import type {
  ConfigLanguageEntry,
  LeafcastPage,
  OutlineEntry,
  PhoneNumber,
  SearchPage,
  Spirit
} from './blocks.ts'
import type { BMTConfig } from './BMTConfig.ts'
import type { BookDownloadConfigClass } from './BookDownloadConfigClass.ts'
import type { PasswordClass } from './PasswordClass.ts'
import type { SettingsTreeNode } from './settings/settingsTree.ts'

/** An outline entry while the contents panel edits it. */
export interface CatalogItem extends Omit<OutlineEntry, 'children'> {
  children: CatalogItem[]
  isNotBeingEdit?: boolean
  showAddCatalog?: boolean
  isShowChild?: boolean
  position?: number[]
}

/** One phone number or several. */
export class ConfigPhoneNumber {
  singlePhoneNumber = ''
  MultiPhoneNumber: PhoneNumber[] = []
  isSingleNum = true
  isMultiNum = false
}

export interface AboutContent {
  AboutAuthor: string
  AboutEmail: string
  AboutWebsite: string
  AboutMobile: string
  AboutAddress: string
  AboutDescription: string
  CompanyLogoFile: string
}

/** What a page's voice assistant brings into the book. */
export interface PageAudioChoice {
  /** The chosen kind; empty: none. */
  mp3OrVoice: 'mp3' | 'voice' | ''
  mp3FilePath: string
  mp3LrcFilePath: string
  isAddLrc: boolean
  voiceFilePath: string
  voiceLrcFilePath: string
  isSaveLrc: boolean
}

export interface PlayInfo {
  playMode: number
  /** Pauses in seconds, also as the text typed into the panel. */
  defaultPauseTimeWhenFinished: number | string
  defaultPauseTimeWhenEmpty: number | string
}

/** The open book as the window's store holds it, in the store's own modules. */
export interface BookState {
  Main: {
    projectCreatedTime: string
    projectCreatedVersion: string
    projectClientBookId: string
    appInfo: { appName: string; appVersion: string }
    projectImportInfo: { largePageWidth: number; largePageHeight: number }
    settingData: SettingsTreeNode[]
    aboutContent: AboutContent
    catalogInfo: CatalogItem[]
    configPhoneNumber: ConfigPhoneNumber
    downloadconfig: BookDownloadConfigClass
    leafcast_pages: LeafcastPage[]
    search_pages: SearchPage[]
    /** Values of the loaded `bookConfig` that the settings tree doesn't hold. */
    otherBookConfigs: { mainPDF?: string }
    templateSelectedType: string
    themeSelectedType: string
    isHasPdf: number
    isShowAssistantPerson: boolean
    /** "1": the book reads from right to left. */
    isRightToLeft: string
  }
  SecondarySider: {
    bmtConfig: BMTConfig
    useLanguage: ConfigLanguageEntry[]
    singlePswConfig: PasswordClass
    userListConfig: Record<string, string>
    spirit: Spirit
    playInfo: PlayInfo
    pageAssistantList: PageAudioChoice[]
    pages_information: Record<string, unknown>
  }
}
