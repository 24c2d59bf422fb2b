import { createMp3Encoder } from 'wasm-media-encoders'
import type { Sound } from './wav.ts'

type Encoder = Awaited<ReturnType<typeof createMp3Encoder>>
export type Bitrate = NonNullable<Parameters<Encoder['configure']>[0]['bitrate']>

/** Samples handed over at a time, which keeps the encoder's memory small. */
const PORTION = 65_536

export async function toMp3({ sampleRate, samples }: Sound, bitrate: Bitrate): Promise<Buffer> {
  const encoder = await createMp3Encoder()
  encoder.configure({ sampleRate, channels: 1, bitrate })
  // Each result lies in the encoder's own memory until the next call: Buffer.from copies it out.
  const parts: Buffer[] = []
  for (let start = 0; start < samples.length; start += PORTION) {
    const portion = new Float32Array(samples.subarray(start, start + PORTION)).map(
      (sample) => sample / 0x8000
    )
    parts.push(Buffer.from(encoder.encode([portion])))
  }
  parts.push(Buffer.from(encoder.finalize()))
  return Buffer.concat(parts)
}
