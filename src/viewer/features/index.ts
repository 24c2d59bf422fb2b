import { addAbout } from './about.ts'
import { addAnnotations } from './tools/annotations.ts'
import { addAutoFlip } from './autoFlip.ts'
import { addBookmarks } from './bookmarks/bookmarks.ts'
import { addDownload } from './sharing/download.ts'
import { addEmail } from './sharing/email.ts'
import type { Feature } from './Feature.ts'
import { addHelp } from './help/help.ts'
import { addHome } from './home.ts'
import { addLanguage } from './language.ts'
import { addLastPage } from './place/lastPage.ts'
import { addLogos } from './marks/logos.ts'
import { addMagnifier } from './tools/magnifier.ts'
import { addPageHistory } from './place/pageHistory.ts'
import { addPageInAddress } from './place/pageInAddress.ts'
import { addPhone } from './phone.ts'
import { addPlacedItems } from './placedItems.ts'
import { addPrint } from './sharing/print.ts'
import { addRightClickStop } from './rightClick.ts'
import { addScene } from './scene.ts'
import { addSelectText } from './tools/selectText.ts'
import { addShare } from './sharing/share.ts'
import { addSharpness } from './sharpness.ts'
import { addSound } from './sound/sound.ts'
import { addStatistics } from './statistics.ts'
import { addTextVersion } from './textVersion.ts'
import { addVoice } from './sound/voice.ts'
import { addWatermark } from './marks/watermark.ts'
import { addWeChat } from './sharing/weChat.ts'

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
