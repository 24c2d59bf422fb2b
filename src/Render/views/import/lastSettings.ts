import {
  ConvertEngine,
  PageQualityClass,
  QualityClass,
  type PDFConvertOpts
} from '@share/book/convertOptions.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { store } from '@render/store/index.ts'
import { getStoreData, setStoreData } from '@render/commonUtils/storeData.ts'

/** What is taken out of a PDF besides its pages. */
export class ConvertOtherOpts {
  catalog = true
  link = true
  search = true
  /** Texts that become links: "all", "url", "tel" or "no". */
  textLink = 'url'
  bleed = false
}

/** 0 a single conversion, 1 the batch conversion, 2 the batch upload. */
type SettingsOwner = 0 | 1 | 2

export const settingsOwner = (): SettingsOwner =>
  store.ToolBar.isShowBatchUpload ? 2 : store.ToolBar.isShowBatchConvert ? 1 : 0

const BATCH_KEYS = { 1: SettingsStoreTypes.BATCH_SET, 2: SettingsStoreTypes.BATCH_UPLOAD_SET }

export async function getLastOtherConfig(type: SettingsOwner): Promise<ConvertOtherOpts> {
  const opts = new ConvertOtherOpts()
  if (type === 0) {
    const last = await getStoreData<ConvertOtherOpts>(SettingsStoreTypes.OTHER_SET)
    if (!last) return opts
    const { search, catalog, link, textLink } = last
    return Object.assign(opts, { search, catalog, link, textLink })
  }
  const last = await getStoreData<PDFConvertOpts>(BATCH_KEYS[type])
  if (!last) return opts
  return Object.assign(opts, {
    search: last.S === 'Y',
    catalog: last.B === 'Y',
    link: last.L === 'Y',
    textLink: last.textLink
  })
}

export async function getLastQualityConfig(type: SettingsOwner): Promise<PageQualityClass> {
  const quality = new PageQualityClass()
  const key = type === 0 ? SettingsStoreTypes.PAGE_QUALITY : BATCH_KEYS[type]
  const last = await getStoreData<PDFConvertOpts>(key)
  if (!last) return quality

  if (last.E === ConvertEngine.newEngine) quality.imgFormat = last.M
  quality.definition = last.Q
  quality.selectQuality = presetOf(last.Q)
  if (quality.selectQuality === 3) {
    quality.maxLength = last.maxLength
    quality.selectDPI = last.D
  }
  return quality
}

/** Only the definition is compared, so HD, which shares it with 3K, comes back as 3K. */
function presetOf(definition: string) {
  if (definition === new QualityClass('FSD').definition) return 0
  return definition === new QualityClass('SD').definition ? 2 : 3
}

/** Remembers the settings of a successful import. The PDF's password is never stored. */
export function storeConvertOpts(opts: PDFConvertOpts) {
  const { B, L, S, textLink } = opts
  setStoreData(SettingsStoreTypes.PAGE_QUALITY, { ...opts, G: '' })
  setStoreData(SettingsStoreTypes.RENDER_ENGINE, opts.E)
  setStoreData(SettingsStoreTypes.OTHER_SET, {
    catalog: B === 'Y',
    link: L === 'Y',
    search: S === 'Y',
    textLink,
    bleed: false
  })
  setStoreData(SettingsStoreTypes.PAGE_SET, opts.WIDEPAGE)
  setStoreData(SettingsStoreTypes.ZIDE_SET, opts.r2l)
}
