import type { Feature } from './index.ts'
import { later } from './later.ts'

/** Books with a voice assistant read themselves aloud. */
export const addVoice: Feature = (viewer) => {
  const config = viewer.book.data.assistantConfig
  if (!config?.Assistant || typeof config.spirit?.type !== 'number') return
  void viewer.opened.next().then(async () => {
    const { VoiceAssistant } = await later()
    new VoiceAssistant(viewer, config)
  })
}
