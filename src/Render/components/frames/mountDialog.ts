import { createApp, type Component } from 'vue'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { logErrors } from '@render/commonUtils/logErrors.ts'

/** Shows a component as a view tree of its own at the end of the page. The result takes it away again. */
export function mountDialog(dialog: Component, props: Record<string, unknown>): () => void {
  const place = document.body.appendChild(document.createElement('div'))
  const app = createApp(dialog, props).use(logErrors).use(i18n)
  app.mount(place)
  return () => {
    if (!place.isConnected) return
    app.unmount()
    place.remove()
  }
}
