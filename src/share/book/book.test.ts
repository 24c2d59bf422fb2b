import { expect, test } from 'vitest'
import { BMTConfig } from './BMTConfig.ts'
import { toConfigPhoneNumber } from './bookBlocks.ts'
import { BookConfigProto } from './BookConfigProto.ts'
import { BookDownloadConfigClass } from './BookDownloadConfigClass.ts'
import { BookLoadingConfig } from './BookLoadingConfig.ts'
import { type BookState, type CatalogItem, ConfigPhoneNumber, type PageAudioChoice } from './BookState.ts'
import { PDFConvertOpts } from './convertOptions.ts'
import { FinalConfigClass } from './FinalConfigClass.ts'
import { PasswordClass, SecurityType } from './PasswordClass.ts'
import { getSettingInfo } from './settings/schema.ts'

const entry = (caption: string, children: CatalogItem[] = []): CatalogItem => ({
  caption,
  page: 1,
  url: '',
  level: 1,
  children,
  isNotBeingEdit: true,
  showAddCatalog: false,
  isShowChild: true,
  position: [0]
})

const audio = (mp3OrVoice: PageAudioChoice['mp3OrVoice'], isAddLrc = false): PageAudioChoice => ({
  mp3OrVoice,
  mp3FilePath: 'files/assistant/a.mp3',
  mp3LrcFilePath: 'files/assistant/a.lrc',
  isAddLrc,
  voiceFilePath: 'files/assistant/v.mp3',
  voiceLrcFilePath: 'files/assistant/v.lrc',
  isSaveLrc: true
})

/** A two-page book as the window's store holds it. */
const openBook = (): BookState => ({
  Main: {
    projectCreatedTime: '2025-07-22-09-05-03',
    projectCreatedVersion: '7.5.9',
    projectClientBookId: '1753175103000',
    appInfo: { appName: 'Folionix', appVersion: '7.5.9' },
    projectImportInfo: { largePageWidth: 800, largePageHeight: 1200 },
    settingData: getSettingInfo().setting,
    aboutContent: {
      AboutAuthor: 'Ann',
      AboutEmail: '',
      AboutWebsite: '',
      AboutMobile: '',
      AboutAddress: '',
      AboutDescription: '',
      CompanyLogoFile: ''
    },
    catalogInfo: [entry('One', [entry('One point one')])],
    configPhoneNumber: new ConfigPhoneNumber(),
    downloadconfig: new BookDownloadConfigClass(),
    leafcast_pages: [
      { l: 'files/page/1.jpg', t: 'files/thumb/1.jpg' },
      { l: 'files/page/2.jpg', t: 'files/thumb/2.jpg' }
    ],
    search_pages: [{ index: 0 }, { index: -1 }],
    otherBookConfigs: { mainPDF: 'files/old.pdf' },
    templateSelectedType: 'Metro',
    themeSelectedType: 'Default',
    isHasPdf: 1,
    isShowAssistantPerson: true,
    isRightToLeft: '1'
  },
  SecondarySider: {
    bmtConfig: new BMTConfig(),
    useLanguage: [{ language: 'German' }, { language: 'English' }],
    singlePswConfig: { ...new PasswordClass(), securityType: SecurityType.singlePassword, randomString: 'r' },
    userListConfig: { ann: 'check' },
    spirit: { title: '', type: null },
    playInfo: { playMode: 0, defaultPauseTimeWhenFinished: 3, defaultPauseTimeWhenEmpty: '2.5' },
    pageAssistantList: [audio(''), audio('mp3', true), audio('voice')],
    pages_information: {}
  }
})

test('a new book takes its look over what the settings start with', () => {
  expect(new BookConfigProto().bookConfig).toMatchObject({
    ShareButtonVisible: true,
    toolbarColor: '#333333',
    backgroundOpacity: '100',
    BookTemplateName: 'Metro',
    securityType: 1,
    logoPadding: '0',
    appLogoIcon: '',
    TableOfContentButtonVisible: 'Show',
    isHideTabelOfContentNodes: 'yes',
    BackgroundSoundButtonVisible: 'Show',
    OnlyOpenInIframe: 'No'
  })
})

test('the loading screen has one colour, and switches of any form', () => {
  const given = { loadingBackground: '#000000', loadingMainColor: '#FFFFFF', loadingBrandInfoVisible: 'Show' }
  expect(new BookLoadingConfig(given)).toMatchObject({
    loadingMainColor: '#000000',
    loadingBrandInfoVisible: true
  })
  expect(new BookLoadingConfig({ loadingBrandInfoVisible: 'no' }).loadingBrandInfoVisible).toBe(false)
})

test('a snapshot holds the whole open book and leaves the store alone', () => {
  const state = openBook()
  const before = structuredClone(state)
  const book = new FinalConfigClass(state)
  expect(book.bookConfig).toMatchObject({
    ClientBookId: '1753175103000',
    RightToLeft: true,
    language: ['German', 'English'],
    totalPageCount: 2,
    largePageWidth: 800,
    mainPDF: 'files/old.pdf',
    useTheAliCloudChart: false,
    AboutAuthor: 'Ann',
    toolbarColor: '#444444',
    securityType: 1
  })
  expect(book.ols).toEqual([
    {
      caption: 'One',
      page: 1,
      url: '',
      level: 1,
      children: [{ caption: 'One point one', page: 1, url: '', level: 1, children: [] }]
    }
  ])
  const absent = ['userList', 'assistantConfig', 'pages_information']
  expect(Object.keys(JSON.parse(JSON.stringify(book))).filter((key) => absent.includes(key))).toEqual([])
  expect(state).toEqual(before)
})

test('a book without viewer languages speaks English', () => {
  const state = openBook()
  state.SecondarySider.useLanguage = []
  const book = new FinalConfigClass(state)
  expect(book.bookConfig.language).toEqual(['English'])
  expect(book.language).toMatchObject([{ language: 'English', btnFirstPage: expect.any(String) }])
})

test('only a snapshot for output carries the password data', () => {
  const book = new FinalConfigClass(openBook(), true)
  expect(book.bookConfig).toMatchObject({ securityType: 2, randomString: 'r' })
  expect(book.userList).toEqual({ ann: 'check' })
})

test('the download block names what readers get', () => {
  const state = openBook()
  state.Main.downloadconfig.attachments = [{ file: 'files/extfile/a.zip', name: 'a.zip', size: 3 }]
  expect(new FinalConfigClass(state, false, 'new.pdf').downloadconfig).toMatchObject({
    pdf: { url: '' },
    attachments: []
  })
  state.Main.downloadconfig.pdf.url = 'files/old.pdf'
  expect(new FinalConfigClass(state, false, 'new.pdf').downloadconfig.pdf.url).toBe('files/new.pdf')
  state.Main.downloadconfig.pdf = {
    isOriginPath: false,
    url: 'files/old.pdf',
    urlOnlink: 'https://a.example/b'
  }
  expect(new FinalConfigClass(state).downloadconfig.pdf.url).toBe('https://a.example/b')
})

test('the voice assistant is written when a character is chosen', () => {
  const state = openBook()
  state.SecondarySider.spirit = { title: 'Ada', type: 0 }
  expect(new FinalConfigClass(state).assistantConfig).toEqual({
    spirit: { title: 'Ada', type: 0 },
    Assistant: {
      PageMode: 'single',
      PlayInfo: { playMode: 0, defaultPauseTimeWhenFinished: 3000, defaultPauseTimeWhenEmpty: 2500 },
      Resources: {
        mp3: {
          1: { file: 'files/assistant/a.mp3', lrc: 'files/assistant/a.lrc' },
          2: { file: 'files/assistant/v.mp3', lrc: 'files/assistant/v.lrc' }
        },
        Pages: { totalCount: 2, pages: [null, { mp3: '1' }, { mp3: '2' }] }
      }
    }
  })
})

test('the text of speech that was deleted is not written', () => {
  const state = openBook()
  state.SecondarySider.spirit = { title: 'Ada', type: 0 }
  state.SecondarySider.pageAssistantList = [{ ...audio('voice'), voiceFilePath: '' }]
  expect(new FinalConfigClass(state).assistantConfig?.Assistant.Resources.mp3).toEqual({
    0: { file: '', lrc: '' }
  })
})

test.each([
  [[{ label: 'Home', number: '1' }], [{ label: '', number: '1' }]],
  [
    [
      { label: 'Home', number: '1' },
      { label: 'Work', number: '2' }
    ],
    [
      { label: 'Home', number: '1' },
      { label: 'Work', number: '2' }
    ]
  ]
])('phone numbers %j come back from the store as %j', (numbers, saved) => {
  const state = openBook()
  state.Main.configPhoneNumber = toConfigPhoneNumber(numbers)!
  expect(new FinalConfigClass(state).phoneNumber).toEqual(saved)
})

test('conversion options take only engine, text links and cut direction from others', () => {
  const opts = { E: '4', textLink: 'url', r2l: '1', Q: '50' }
  expect(new PDFConvertOpts(opts)).toMatchObject({ E: '4', textLink: 'url', r2l: '1', Q: '90' })
  expect(new PDFConvertOpts({ E: '' }).E).toBe('1')
})
