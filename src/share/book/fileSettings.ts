/** The `bookConfig` values that name a file of the book, relative to its folder. */
const IMG_FILES = [
  'shotPic',
  'backGroundImgURL',
  'appLogoIcon',
  'appLargeLogoIcon',
  'facebookShotImageURL',
  'SelectTextButtonIcon',
  'loadingPicture',
  'CompanyLogoFile',
  'PhoneButtonIcon',
  'printWatermarkFile',
  'WeChatShareButtonIcon'
] as const

const MEDIA_FILES = ['loadingVideo', 'BackgroundSoundURL'] as const

export const SOME_FILE_KEY = [...IMG_FILES, ...MEDIA_FILES] as const

export type FileKey = (typeof SOME_FILE_KEY)[number]
