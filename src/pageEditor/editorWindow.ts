/** The messages between the editor and the window around it. */
import type { ClientInfo, EditorFrameMessage, SystemFontInfo } from '@share/moduleTypes/editor.ts'
import type { App } from 'vue'
import { tellWindow } from './requests.ts'
import { fonts, openSession, session } from './session.ts'
import { setLanguage } from './texts.ts'

export function listenToWindow() {
  let hasStarted = false
  addEventListener('message', ({ source, data }: MessageEvent<EditorFrameMessage | null>) => {
    if (source !== parent) return
    if (data?.key === 'clientInfo' && !hasStarted) {
      hasStarted = true
      // Also after a failure, or the window's veil would stay for good.
      void start(data.value).finally(() => tellWindow({ type: 'EDITOR_HAS_LOADED' }))
    }
    if (data?.key === 'osFontList')
      fonts.value = JSON.parse(data.value).map(({ family }: SystemFontInfo) => family)
    if (data?.key === 'save') {
      if (session.value) void session.value.saveAndClose()
      else tellWindow({ type: 'EDITOR_CLOSE_WIN' })
    }
  })
  addEventListener('keydown', ({ key, keyCode, altKey, shiftKey, ctrlKey }) => {
    if (key === 'F12') tellWindow({ type: 'EDITOR_KEY_DOWN', data: { keyCode, altKey, shiftKey, ctrlKey } })
  })
  // The browser would open a dropped file.
  for (const type of ['dragover', 'drop'] as const) {
    addEventListener(type, (event) => event.dataTransfer?.types.includes('Files') && event.preventDefault())
  }
}

/** Only the window can write to the log. */
export function reportErrors(app: App) {
  app.config.errorHandler = (error) => {
    console.error(error)
    tellWindow({ type: 'EDITOR_ERROR', data: String(error) })
  }
}

async function start(value: string) {
  const { appLang, config }: ClientInfo = JSON.parse(value)
  setLanguage(appLang)
  await openSession(config)
}
