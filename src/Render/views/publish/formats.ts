import { AppWindow, FileText, Laptop, Puzzle, Smartphone, Globe } from '@lucide/vue'
import { EmitTypes } from '@share/communicationTypes/emitTypes.ts'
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
  },
  {
    type: 'exe',
    label: 'EXE',
    icon: AppWindow,
    panel: OutputExe,
    startEvent: EmitTypes.OUTPUT_EXE,
    batchEvent: EmitTypes.BATCH_OUTPUT_EXE
  },
  {
    type: 'app',
    label: 'APP',
    icon: Laptop,
    panel: OutputApp,
    startEvent: EmitTypes.OUTPUT_APP,
    batchEvent: EmitTypes.BATCH_OUTPUT_APP
  },
  {
    type: 'apk',
    label: 'APK',
    icon: Smartphone,
    panel: OutputApk,
    startEvent: EmitTypes.OUTPUT_APK,
    batchEvent: EmitTypes.BATCH_OUTPUT_APK
  },
  { type: 'pdf', label: 'PDF', icon: FileText, panel: OutputPdf, startEvent: EmitTypes.OUTPUT_PDF },
  {
    type: 'plugin',
    label: 'Plug-in',
    icon: Puzzle,
    panel: OutputPlugin,
    startEvent: EmitTypes.OUTPUT_PLUGIN,
    batchEvent: EmitTypes.BATCH_OUTPUT_PLUGIN
  }
]
