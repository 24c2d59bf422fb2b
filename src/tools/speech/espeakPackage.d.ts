declare module '@echogarden/espeak-ng-emscripten' {
  class Speaker {
    list_voices(): { identifier: string; name: string }[]
    /** 0 when the voice is known. */
    set_voice(identifier: string): number
    get_samplerate(): number
    synthesize(markup: string, take: (samples: Int16Array) => void): void
  }
  export default function load(): Promise<{ eSpeakNGWorker: typeof Speaker }>
}
