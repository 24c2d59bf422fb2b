import { MAKER_SITE } from '../misc/makerSite.ts'
import { dateTimeText } from '@share/tools/time.ts'
import { BookLoadingConfig } from './BookLoadingConfig.ts'
import { DEFAULT_TEMPLATE_TYPE, DEFAULT_THEME_TYPE } from './constants.ts'
import { Default } from './Default.ts'
import { PasswordClass } from './PasswordClass.ts'
import type { SettingValues } from './settings/schema.ts'
import { getDefaultSettingObj } from './settings/settingValues.ts'

/** What a book holds beside the viewer settings. */
const fixedDefaults = () => ({
  CreatedTime: dateTimeText(),
  CreatedVersion: '',
  productName: '',
  productVersion: '',
  /** Identifies the book. */
  ClientBookId: String(Date.now()),
  homePage: MAKER_SITE,
  totalPageCount: 0,
  largePageWidth: 0,
  largePageHeight: 0,
  BookTemplateName: DEFAULT_TEMPLATE_TYPE,
  BookThemeName: DEFAULT_THEME_TYPE,
  language: ['English'],
  AboutAddress: '',
  AboutEmail: '',
  AboutMobile: '',
  AboutWebsite: '',
  AboutDescription: '',
  AboutAuthor: '',
  SlideshowAutoPlay: false,
  SlideshowPlayInterval: 5,
  searchPositionJS: 'files/search/text_position[%d].js',
  normalPath: 'files/page/',
  largePath: 'files/page/',
  thumbPath: 'files/thumb/',
  appLogoIcon: 'files/extfile/logo.png',
  /** The book's PDF inside the book folder, when it has one. */
  mainPDF: '',
  useTheAliCloudChart: false,
  isShowAssistantPerson: false,
  isHasPdf: 0,
  logoPadding: 10,
  backGroundImgURL: '',
  appLogoLinkURL: MAKER_SITE,
  isHideTabelOfContentNodes: true,
  TableOfContentButtonVisible: true,
  PDFBASE_VERSION_MAC: '',
  PDFBASE_VERSION: '',
  OnlyOpenInIframe: 'No'
})

type FixedValues = Omit<ReturnType<typeof fixedDefaults>, keyof SettingValues>

/** The flat viewer values of a book. Books of other releases may hold more. */
export type BookConfig = FixedValues &
  SettingValues &
  Omit<BookLoadingConfig, keyof SettingValues> &
  PasswordClass & { [key: string]: unknown }

export const newBookConfig = (): BookConfig => ({
  ...fixedDefaults(),
  ...new BookLoadingConfig(),
  ...new PasswordClass(),
  ...getDefaultSettingObj(),
  ...Default
})
