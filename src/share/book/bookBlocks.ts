import { plainCopy } from '@share/tools/plainCopy.ts'
import type { AssistantAudio, AssistantConfig, OutlineEntry, PhoneNumber } from './blocks.ts'
import type { BookDownloadConfigClass } from './BookDownloadConfigClass.ts'
import type { BookState, CatalogItem, ConfigPhoneNumber, PageAudioChoice } from './BookState.ts'

/** Fields that only the contents panel uses. */
const REMOVE_PROPERTY = ['isNotBeingEdit', 'position', 'isShowChild', 'showAddCatalog'] as const

/** Takes the panel's fields off, in place. */
function dealOlsConfig(entries: CatalogItem[]) {
  for (const entry of entries) {
    for (const field of REMOVE_PROPERTY) delete entry[field]
    if (entry.children?.length) dealOlsConfig(entry.children)
  }
}

export function getConfigOls(catalogInfo: CatalogItem[]): OutlineEntry[] {
  const ols = plainCopy(catalogInfo)
  dealOlsConfig(ols)
  return ols
}

/** Turns an edited download block into the one the viewer reads, in place. */
function getSavedDownloadConfig(block: BookDownloadConfigClass): BookDownloadConfigClass {
  if (block.pdf && !block.pdf.isOriginPath) block.pdf.url = block.pdf.urlOnlink
  if (!block.isDownloadAttach) block.attachments = []
  return block
}

export const getDownloadConfig = (downloadconfig: BookDownloadConfigClass) =>
  getSavedDownloadConfig(plainCopy(downloadconfig))

export function getSavedPhoneNumber(phone: ConfigPhoneNumber): PhoneNumber[] {
  if (phone.isSingleNum && phone.singlePhoneNumber) return [{ label: '', number: phone.singlePhoneNumber }]
  return phone.isMultiNum ? phone.MultiPhoneNumber : []
}

/** The editor's form of a book's phone numbers; none for an empty list, which keeps what the editor has. */
export function toConfigPhoneNumber(numbers: PhoneNumber[]): ConfigPhoneNumber | null {
  if (!numbers.length) return null
  const isSingleNum = numbers.length === 1
  return {
    singlePhoneNumber: isSingleNum ? (numbers[0].number ?? '') : '',
    MultiPhoneNumber: isSingleNum ? [] : numbers,
    isSingleNum,
    isMultiNum: !isSingleNum
  }
}

/** The audio of each page whose kind is chosen, keyed by the page's position. */
function formatAssistantConfig(list: PageAudioChoice[]) {
  const mp3Config: Record<string, AssistantAudio> = {}
  const pagesConfig = list.map((page, index) => {
    if (!page.mp3OrVoice) return null
    mp3Config[index] =
      page.mp3OrVoice === 'mp3'
        ? { file: page.mp3FilePath, lrc: page.isAddLrc ? page.mp3LrcFilePath : '' }
        : // The text of speech that was deleted must reach no reader.
          { file: page.voiceFilePath, lrc: page.isSaveLrc && page.voiceFilePath ? page.voiceLrcFilePath : '' }
    return { mp3: String(index) }
  })
  return { pagesConfig, mp3Config }
}

/** The voice assistant's block, when a character is chosen. */
export function finalAssistantConfig(
  {
    spirit,
    playInfo,
    pageAssistantList
  }: Pick<BookState['SecondarySider'], 'spirit' | 'playInfo' | 'pageAssistantList'>,
  totalCount: number
): AssistantConfig | undefined {
  if (spirit.type === null || spirit.type === undefined) return undefined
  const { pagesConfig, mp3Config } = formatAssistantConfig(pageAssistantList)
  return {
    spirit,
    Assistant: {
      PageMode: 'single',
      PlayInfo: {
        playMode: playInfo.playMode,
        defaultPauseTimeWhenFinished: Number(playInfo.defaultPauseTimeWhenFinished) * 1000,
        defaultPauseTimeWhenEmpty: Number(playInfo.defaultPauseTimeWhenEmpty) * 1000
      },
      Resources: {
        mp3: mp3Config,
        Pages: { totalCount, pages: pagesConfig }
      }
    }
  }
}
