/** The voices of eSpeak NG, for more than a hundred languages. It is under the GPL, and runs in this program only. */
import type { Voice } from '@share/moduleTypes/voice.ts'
import { escapeMarkup } from '@share/tools/escapeMarkup.ts'
import { joinSamples, type Sound } from './wav.ts'

/** The engine's own trial voice speaks no language. */
const TRIAL_VOICE = 'art/xex'

async function loadSpeaker() {
  const engine = await (await import('@echogarden/espeak-ng-emscripten')).default()
  return new engine.eSpeakNGWorker()
}

export async function espeakVoices(): Promise<Voice[]> {
  return (await loadSpeaker())
    .list_voices()
    .filter(({ identifier }) => identifier !== TRIAL_VOICE)
    .map(({ identifier, name }) => ({ name: identifier, voiceURI: name.trim() }))
    .sort((one, other) => one.voiceURI.localeCompare(other.voiceURI, 'en'))
}

export async function speakWithEspeak(voice: string, text: string): Promise<Sound> {
  const speaker = await loadSpeaker()
  if (speaker.set_voice(voice) !== 0) throw new Error(`There is no voice "${voice}".`)
  const parts: Int16Array[] = []
  // The engine reads markup, and would leave out whatever stands in angle brackets.
  speaker.synthesize(escapeMarkup(text), (samples) => void parts.push(samples.slice()))
  return { sampleRate: speaker.get_samplerate(), samples: joinSamples(parts) }
}
