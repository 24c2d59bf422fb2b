import { AppWindow, FileText, Laptop, Puzzle, Smartphone, Globe } from '@lucide/vue'
import type { BareEvent } from '@share/communicationTypes/emitTypes.ts'
import type { PublishFormat } from '@share/moduleTypes/publish.ts'
import type { Component } from 'vue'
import OutputApk from './apk/OutputApk.vue'
import OutputApp from './app/OutputApp.vue'
import OutputExe from './exe/OutputExe.vue'
import OutputHtml from './html/OutputHtml.vue'
import OutputPdf from './pdf/OutputPdf.vue'
import OutputPlugin from './plugin/OutputPlugin.vue'

interface Format {
  type: PublishFormat
  label: string
  icon: Component
  panel: Component
  startEvent: BareEvent
  /** None: the format isn't offered for batches. */
  batchEvent?: BareEvent
}

/** The formats that the dialog offers, in its order. */
export const FORMATS: Format[] = [
  {
    type: 'html',
    label: 'HTML',
    icon: Globe,
    panel: OutputHtml,
    startEvent: 'OUTPUT_HTML',
    batchEvent: 'BATCH_OUTPUT_HTML'
  },
  {
    type: 'exe',
    label: 'EXE',
    icon: AppWindow,
    panel: OutputExe,
    startEvent: 'OUTPUT_EXE',
    batchEvent: 'BATCH_OUTPUT_EXE'
  },
  {
    type: 'app',
    label: 'APP',
    icon: Laptop,
    panel: OutputApp,
    startEvent: 'OUTPUT_APP',
    batchEvent: 'BATCH_OUTPUT_APP'
  },
  {
    type: 'apk',
    label: 'APK',
    icon: Smartphone,
    panel: OutputApk,
    startEvent: 'OUTPUT_APK',
    batchEvent: 'BATCH_OUTPUT_APK'
  },
  { type: 'pdf', label: 'PDF', icon: FileText, panel: OutputPdf, startEvent: 'OUTPUT_PDF' },
  {
    type: 'plugin',
    label: 'Plug-in',
    icon: Puzzle,
    panel: OutputPlugin,
    startEvent: 'OUTPUT_PLUGIN',
    batchEvent: 'BATCH_OUTPUT_PLUGIN'
  }
]
