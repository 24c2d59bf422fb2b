import { Globe } from '@lucide/vue'
import { EmitTypes } from '@share/communicationTypes/emitTypes.ts'
import type { PublishFormat } from '@share/moduleTypes/publish.ts'
import type { Component } from 'vue'
import OutputHtml from './html/OutputHtml.vue'

interface Format {
  type: PublishFormat
  label: string
  icon: Component
  panel: Component
  startEvent: EmitTypes
  /** None: the format isn't offered for batches. */
  batchEvent?: EmitTypes
}

/** The formats that the dialog offers, in its order. */
export const FORMATS: Format[] = [
  {
    type: 'html',
    label: 'HTML',
    icon: Globe,
    panel: OutputHtml,
    startEvent: EmitTypes.OUTPUT_HTML,
    batchEvent: EmitTypes.BATCH_OUTPUT_HTML
  }
]
