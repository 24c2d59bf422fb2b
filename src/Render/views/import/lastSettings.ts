import {
  ConvertEngine,
  CUSTOM_QUALITY,
  DEFAULT_CUT_DIRECTION,
  PageQualityClass,
  PDFConvertOpts,
  QUALITY_LEVELS,
  QualityClass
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

/** While a batch's dialog is open, its settings are the ones that are worked on. */
export const isBatchOpen = () => store.ToolBar.isShowBatchConvert || store.ToolBar.isShowBatchUpload

/** What a conversion does until something else is chosen: 3K pages, none of them cut, and written addresses as links. */
export function firstConvertOpts(): PDFConvertOpts {
  const { definition: Q, selectDPI: D, maxLength } = new PageQualityClass()
  const { textLink } = new ConvertOtherOpts()
  return Object.assign(new PDFConvertOpts({ textLink }), { WIDEPAGE: '0', Q, D, maxLength })
}

/** The direction that was confirmed last, for a batch or for a single book. */
export const lastDirection = async () =>
  (await getStoreData<string>(SettingsStoreTypes.ZIDE_SET)) ?? DEFAULT_CUT_DIRECTION

export async function getLastOtherConfig(): Promise<ConvertOtherOpts> {
  const last = await getStoreData<ConvertOtherOpts>(SettingsStoreTypes.OTHER_SET)
  if (!last) return new ConvertOtherOpts()
  const { search, catalog, link, textLink } = last
  return Object.assign(new ConvertOtherOpts(), { search, catalog, link, textLink })
}

export const otherConfigOf = ({ S, B, L, textLink }: PDFConvertOpts): ConvertOtherOpts =>
  Object.assign(new ConvertOtherOpts(), { search: S === 'Y', catalog: B === 'Y', link: L === 'Y', textLink })

export async function getLastQualityConfig(): Promise<PageQualityClass> {
  const quality = new PageQualityClass()
  const last = await getStoreData<PDFConvertOpts>(SettingsStoreTypes.PAGE_QUALITY)
  if (!last) return quality

  if (last.E === ConvertEngine.newEngine) quality.imgFormat = last.M
  quality.definition = last.Q
  quality.selectQuality = presetOf(last.Q)
  if (quality.selectQuality === CUSTOM_QUALITY) {
    quality.maxLength = last.maxLength
    quality.selectDPI = last.D
  }
  return quality
}

/** Only the definition is compared, so HD, which shares it with 3K, comes back as 3K. */
function presetOf(definition: string) {
  if (definition === new QualityClass('FSD').definition) return 0
  return definition === new QualityClass('SD').definition ? 2 : CUSTOM_QUALITY
}

export function qualityConfigOf({ M, Q, D, maxLength }: PDFConvertOpts): PageQualityClass {
  const level = QUALITY_LEVELS.findIndex((name) => {
    const preset = new QualityClass(name)
    return preset.definition === Q && preset.selectDPI === D && preset.maxLength === maxLength
  })
  const selectQuality = level < 0 ? CUSTOM_QUALITY : level
  return { selectQuality, definition: Q, selectDPI: D, maxLength, imgFormat: M }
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
