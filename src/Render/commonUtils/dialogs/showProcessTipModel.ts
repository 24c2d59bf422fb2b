import { useZIndex } from '../useZIndex'
import { mountDialog } from './mountDialog'
import ProcessTipModel from './ProcessTipModel.vue'

/** Shows that long work goes on, above everything open, until `close` is called. */
export function showProcessTipModel(request: { title: string; message: string }): { close: () => void } {
  return { close: mountDialog(ProcessTipModel, { ...request, zIndex: useZIndex().nextZIndex() }) }
}
