import type { Spirit } from '../book/blocks.ts'
import type { PageAudioChoice, PlayInfo } from '../book/BookState.ts'

/** A voice that turns text to speech. */
export interface Voice {
  name: string
  /** What the list of voices shows. */
  voiceURI: string
}

/** A text to speak, with the name of the voice. */
export interface SpeechRequest {
  name: string
  content: string
}

/** The paths of a spoken text's MP3 file and of its caption. */
export interface SpokenFiles {
  voice: string
  lrc: string
}

/** What the voice assistant says on one page. Both kinds can hold data; `mp3OrVoice` names the one that counts. */
export class PageAssistantItem implements PageAudioChoice {
  mp3FilePath = ''
  voiceFilePath = ''
  mp3LrcFilePath = ''
  voiceLrcFilePath = ''
  /** The page's editor is open in the panel. */
  isShowItem = false
  /** The caption of the uploaded audio. */
  mp3Lrc = ''
  /** The text to speak, also the caption of the generated audio. */
  voiceLrc = ''
  mp3OrVoice: '' | 'mp3' | 'voice' = ''
  engine: Voice | null = null
  mp3FileName = ''
  isAddLrc = false
  isSaveLrc = false
}

/** The voice assistant as its panel edits it. */
export interface VoiceAssistant {
  playInfo: PlayInfo
  pageAssistantList: PageAssistantItem[]
  spirit: Spirit
}
