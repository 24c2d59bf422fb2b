import { spokenLanguages } from '../viewerLanguages/defaultLanguage.ts'
import { finalAssistantConfig, getConfigOls, getDownloadConfig, getSavedPhoneNumber } from './bookBlocks.ts'
import { BookConfigProto } from './BookConfigProto.ts'
import type { BookState } from './BookState.ts'
import { PDFBASE_VERSION, PDFBASE_VERSION_MAC } from './constants.ts'
import { getSettings } from './settings/settingValues.ts'

/** A new book that carries the identity of the open project. */
export class DefaultConfigClass extends BookConfigProto {
  constructor({ Main, SecondarySider }: BookState) {
    super()
    this.language = spokenLanguages(SecondarySider.useLanguage)
    Object.assign(this.bookConfig, {
      CreatedTime: Main.projectCreatedTime,
      CreatedVersion: Main.projectCreatedVersion,
      ClientBookId: Main.projectClientBookId,
      productName: Main.appInfo.appName,
      productVersion: Main.appInfo.appVersion,
      isShowAssistantPerson: Main.isShowAssistantPerson,
      RightToLeft: Number(Main.isRightToLeft) === 1,
      language: this.language.map((entry) => entry.language),
      PDFBASE_VERSION,
      PDFBASE_VERSION_MAC
    })
  }
}

/**
 * The whole book at this moment. It shares lists with the store: copy it deeply before sending or keeping it.
 * `isCarryPsw` adds the password data (for output and the encrypted preview); `reimportPath` is the file name
 * of a PDF that replaces the book's own.
 */
export class FinalConfigClass extends DefaultConfigClass {
  constructor(state: BookState, isCarryPsw = false, reimportPath = '') {
    super(state)
    const { Main, SecondarySider } = state
    Object.assign(this.bookConfig, getSettings(Main.settingData), Main.aboutContent, {
      totalPageCount: Main.leafcast_pages.length,
      largePageWidth: Main.projectImportInfo.largePageWidth,
      largePageHeight: Main.projectImportInfo.largePageHeight,
      mainPDF: Main.otherBookConfigs.mainPDF,
      isHasPdf: Main.isHasPdf,
      useTheAliCloudChart: false,
      BookTemplateName: Main.templateSelectedType,
      BookThemeName: Main.themeSelectedType
    })
    if (isCarryPsw) {
      Object.assign(this.bookConfig, SecondarySider.singlePswConfig)
      this.userList = SecondarySider.userListConfig
    }

    this.ols = getConfigOls(Main.catalogInfo)
    this.leafcast_pages = Main.leafcast_pages
    this.bmtConfig = SecondarySider.bmtConfig
    this.phoneNumber = getSavedPhoneNumber(Main.configPhoneNumber)
    this.search_pages = Main.search_pages
    this.downloadconfig = getDownloadConfig(Main.downloadconfig)
    if (reimportPath && this.downloadconfig.pdf.url) this.downloadconfig.pdf.url = `files/${reimportPath}`
    this.assistantConfig = finalAssistantConfig(SecondarySider, Main.leafcast_pages.length)
    if (Object.keys(SecondarySider.pages_information).length) {
      this.pages_information = SecondarySider.pages_information
    }
  }
}
