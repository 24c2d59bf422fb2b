import { checkBooleanLike } from './checkBooleanLike.ts'
import { DEAULT_LOADING_BACKGROUND_COLOR } from './constants.ts'

/** The loading screen, which the viewer shows before it has decoded the rest of the book. */
export class BookLoadingConfig {
  loadingBackground: string
  loadingBackgroundColorType: number
  loadingMainColor: string
  loadingCaptionColor: string
  loadingCaption: string
  loadingCaptionFontSize: number | string
  loadingPicture: string
  loadingPictureHeight: number | string
  showLoadingGif: boolean | string
  loadingVideo: string
  loadingDisplayTime: number | string
  loadingType: number
  loadingVideoObjectFit: string
  loadingBrandInfoUrl: string
  loadingBrandInfoVisible: boolean
  loadingVideoCover: string
  isCloseVideoButtonVisible: boolean
  alwaysDoublePageOnMobile: boolean

  constructor(opts: object = {}) {
    const given = opts as Partial<BookLoadingConfig>
    this.loadingBackground = given.loadingBackground ?? DEAULT_LOADING_BACKGROUND_COLOR
    this.loadingBackgroundColorType = given.loadingBackgroundColorType ?? 1
    // The page behind the loading screen has the screen's own colour.
    this.loadingMainColor = this.loadingBackground
    this.loadingCaptionColor = given.loadingCaptionColor ?? '#DDDDDD'
    this.loadingCaption = given.loadingCaption ?? ''
    this.loadingCaptionFontSize = given.loadingCaptionFontSize ?? 20
    this.loadingPicture = given.loadingPicture ?? ''
    this.loadingPictureHeight = given.loadingPictureHeight ?? 150
    this.showLoadingGif = given.showLoadingGif ?? true
    this.loadingVideo = given.loadingVideo ?? ''
    this.loadingDisplayTime = given.loadingDisplayTime ?? 0
    this.loadingType = given.loadingType ?? 0
    this.loadingVideoObjectFit = given.loadingVideoObjectFit ?? 'fill'
    this.loadingBrandInfoUrl = given.loadingBrandInfoUrl ?? ''
    this.loadingBrandInfoVisible = checkBooleanLike(given.loadingBrandInfoVisible)
    this.loadingVideoCover = given.loadingVideoCover ?? ''
    this.isCloseVideoButtonVisible = checkBooleanLike(given.isCloseVideoButtonVisible)
    this.alwaysDoublePageOnMobile = checkBooleanLike(given.alwaysDoublePageOnMobile)
  }
}
