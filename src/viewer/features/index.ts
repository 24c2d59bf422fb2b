import { addAbout } from './about.ts'
import { addAnnotations } from './annotations.ts'
import { addAutoFlip } from './autoFlip.ts'
import { addBookmarks } from './bookmarks.ts'
import { addDownload } from './download.ts'
import { addEmail } from './email.ts'
import type { Feature } from './Feature.ts'
import { addHelp } from './help.ts'
import { addHome } from './home.ts'
import { addLanguage } from './language.ts'
import { addLastPage } from './lastPage.ts'
import { addLogos } from './logos.ts'
import { addMagnifier } from './magnifier.ts'
import { addPageHistory } from './pageHistory.ts'
import { addPageInAddress } from './pageInAddress.ts'
import { addPhone } from './phone.ts'
import { addPlacedItems } from './placedItems.ts'
import { addPrint } from './print.ts'
import { addRightClickStop } from './rightClick.ts'
import { addScene } from './scene.ts'
import { addSelectText } from './selectText.ts'
import { addShare } from './share.ts'
import { addSharpness } from './sharpness.ts'
import { addSound } from './sound.ts'
import { addStatistics } from './statistics.ts'
import { addTextVersion } from './textVersion.ts'
import { addVoice } from './voice.ts'
import { addWatermark } from './watermark.ts'
import { addWeChat } from './weChat.ts'

/** Everything beyond turning, finding and enlarging pages, in the order in which the toolbar shows it. */
export const FEATURES: Feature[] = [
  addHome,
  addBookmarks,
  addPageHistory,
  addAnnotations,
  addSelectText,
  addTextVersion,
  addMagnifier,
  addAutoFlip,
  addSound,
  addPrint,
  addDownload,
  addShare,
  addEmail,
  addWeChat,
  addPhone,
  addAbout,
  addLanguage,
  addHelp,
  addLogos,
  addSharpness,
  addWatermark,
  addPlacedItems,
  addScene,
  addVoice,
  addPageInAddress,
  addLastPage,
  addRightClickStop,
  addStatistics
]
