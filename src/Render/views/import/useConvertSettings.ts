import { ConvertEngine, type PDFConvertOpts } from '@share/book/convertOptions.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { computed, reactive, watchEffect } from 'vue'
import { getStoreData } from '@render/commonUtils/storeData.ts'
import { store } from '@render/store/index.ts'
import type { DialogKind } from './importNavs.ts'
import { firstConvertOpts } from './lastSettings.ts'
import { resetSections } from './settings/useReset.ts'
import { useImportHook } from './useImportHook.ts'

/** What the user has chosen in the sections of `ConvertSettings`. Without `initial` they begin with the last import's. */
export function useConvertSettings(kind: DialogKind = {}, initial?: PDFConvertOpts) {
  const opts = reactive({ ...(initial ?? firstConvertOpts()) })
  const frame = useImportHook({ ...kind, convertOpts: opts })
  const { renderEngine, pagination } = frame
  const form = reactive({
    zideMode: opts.r2l,
    /** How the book is to turn its pages, once the user has said so. */
    chosenRightToLeft: undefined as boolean | undefined,
    /** The wanted half of a cut page, where one page is replaced. */
    half: 'left',
    textDefinition: opts.textDefinition,
    bleedSelected: opts.BLEED === '1',
    net2link: false,
    phone2link: false,
    isEngineUsable: true,
    isImageSizeUsable: true
  })

  watchEffect(() => {
    if (renderEngine.value) opts.E = renderEngine.value
    if (pagination.value) opts.WIDEPAGE = pagination.value
    if (form.zideMode) opts.r2l = form.zideMode
    opts.BLEED = form.bleedSelected ? '1' : '0'
    opts.textDefinition = form.textDefinition
  })

  /** Takes the engine and the cutting of the last import. The open book, which gets new pages, has its own direction. */
  async function recall(isForOpenBook: boolean) {
    renderEngine.value = (await getStoreData<string>(SettingsStoreTypes.RENDER_ENGINE)) ?? renderEngine.value
    pagination.value = (await getStoreData<string>(SettingsStoreTypes.PAGE_SET)) ?? pagination.value
    if (isForOpenBook) form.zideMode = store.Main.isRightToLeft
  }

  function setDefault() {
    pagination.value = '0'
    form.net2link = false
    form.phone2link = false
    renderEngine.value = ConvertEngine.newEngine
    resetSections()
  }

  const lacksEngine = computed(
    () => !form.isEngineUsable && ([ConvertEngine.gs, ConvertEngine.texthd] as string[]).includes(opts.E)
  )

  return { initial, opts, frame, form, recall, setDefault, lacksEngine }
}

export type ConvertSettingsState = ReturnType<typeof useConvertSettings>
