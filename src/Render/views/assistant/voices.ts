import type { Voice } from '@share/moduleTypes/voice.ts'
import { askMain } from '@render/commonUtils/askMain.ts'
import { sleep } from '@render/commonUtils/sleep.ts'

/** The browser learns its own voices a moment after it has started. */
const BROWSER_VOICES_DELAY = 1000

export async function getSystemVoices(): Promise<Voice[]> {
  try {
    return await askMain('TTS_GET_LIST')
  } catch {
    await sleep(BROWSER_VOICES_DELAY)
    return speechSynthesis.getVoices().map(({ name, voiceURI }) => ({ name, voiceURI }))
  }
}
