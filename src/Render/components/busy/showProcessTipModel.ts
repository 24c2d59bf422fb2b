import { useZIndex } from '@render/commonUtils/useZIndex.ts'
import { mountDialog } from '../frames/mountDialog.ts'
import ProcessTipModel from './ProcessTipModel.vue'

/** Shows that long work goes on, above everything open, until `close` is called. */
export function showProcessTipModel(request: { title: string; message: string }): { close: () => void } {
  return { close: mountDialog(ProcessTipModel, { ...request, zIndex: useZIndex().nextZIndex() }) }
}
