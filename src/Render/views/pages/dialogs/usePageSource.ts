import type { PDFConvertOpts } from '@share/book/convertOptions.ts'
import type { BookConfigProto } from '@share/book/BookConfigProto.ts'
import { getPathSuffix } from '@share/misc/pathNames.ts'
import type { ConvertResult } from '@share/moduleTypes/convert.ts'
import { computed, onScopeDispose, ref } from 'vue'
import { store } from '@render/store/index.ts'
import {
  buildImageRequest,
  buildPDFRequest,
  reportEnd,
  useChosenPDF,
  useConversion,
  useConvertSettings,
  useImages
} from '@render/views/import/index.ts'

/** What both page dialogs have: a PDF or pictures, the settings, and the conversion into a book of its own. */
export function usePageSource(kind: { isInsert?: boolean; isReplace?: boolean }, hide: () => void) {
  const { Main, ToolBar } = store
  const settings = useConvertSettings(kind)
  const { form, frame, opts } = settings
  const { chosenPdf, takePDF } = useChosenPDF()
  const { imagePaths, imageWidget } = useImages({ onlyOnePic: kind.isReplace })
  const { convertProgress, convert, cancel } = useConversion()
  /** From the press of the button until the book has changed. */
  const isBusy = ref(false)

  const isRightToLeft = computed(() => form.chosenRightToLeft ?? Main.isRightToLeft === '1')
  const isUsable = computed(() =>
    frame.IS_IMAGE.value
      ? imagePaths.value.length > 0
      : getPathSuffix(chosenPdf.pdfPath) === 'pdf' && !chosenPdf.isTooLong && form.isEngineUsable
  )

  /** Tells the user why there is no result. */
  async function convertSource(changes: Partial<PDFConvertOpts> = {}): Promise<ConvertResult | undefined> {
    const isImage = frame.IS_IMAGE.value
    const choices = { isReimport: false, isInsert: true, isRightToLeft: isRightToLeft.value }
    const end = await convert(
      isImage
        ? buildImageRequest(imagePaths.value, choices)
        : buildPDFRequest([chosenPdf.pdfPath], { ...opts, G: chosenPdf.password, ...changes }, choices)
    )
    if (!end.data) return void reportEnd(end, isImage ? 'message.imgConvertFail' : 'message.pdfConvertFail')
    convertProgress.value = 100
    return end.data
  }

  /** The book turns its pages the other way only when the user has chosen that here. */
  function giveDirection({ bookConfig }: BookConfigProto) {
    if (frame.IS_PDF.value) bookConfig.RightToLeft = form.chosenRightToLeft ?? bookConfig.RightToLeft
  }

  /** The dialog closes when `work` says that the book has changed. */
  async function whileBusy(work: () => Promise<boolean>) {
    isBusy.value = true
    convertProgress.value = 0
    try {
      if (await work()) hide()
    } finally {
      isBusy.value = false
    }
  }

  /** What its `ConvertDialog` is told. Closing during the work cancels that, and the dialog stays. */
  const dialog = computed(() => ({
    frame,
    isConverting: isBusy.value,
    isshowLoading: isBusy.value,
    progress: convertProgress.value,
    closeCallback: () => (isBusy.value ? cancel() : hide())
  }))

  // The sections tell these two through the store, where the hidden import dialog still has its own.
  const { pageVaild, imageSize } = ToolBar
  onScopeDispose(() => {
    cancel()
    ToolBar.PAGE_RANGE_VAILD(pageVaild)
    ToolBar.IMAGE_WIGHT_HEIGHT(imageSize)
  })

  return {
    settings,
    chosenPdf,
    takePDF,
    imageWidget,
    isUsable,
    isRightToLeft,
    isBusy,
    dialog,
    convertSource,
    giveDirection,
    whileBusy
  }
}

export type PageSource = ReturnType<typeof usePageSource>
