/** One channel of sound. */
export interface Sound {
  sampleRate: number
  samples: Int16Array
}

const HEADER_SIZE = 44
const PCM = 1

export function joinSamples(parts: Int16Array[]): Int16Array {
  const joined = new Int16Array(parts.reduce((sum, part) => sum + part.length, 0))
  let filled = 0
  for (const part of parts) {
    joined.set(part, filled)
    filled += part.length
  }
  return joined
}

export function toWav({ sampleRate, samples }: Sound): Buffer {
  const header = Buffer.alloc(HEADER_SIZE)
  header.write('RIFF', 0)
  header.writeUInt32LE(HEADER_SIZE - 8 + samples.byteLength, 4)
  header.write('WAVEfmt ', 8)
  header.writeUInt32LE(16, 16)
  header.writeUInt16LE(PCM, 20)
  header.writeUInt16LE(1, 22)
  header.writeUInt32LE(sampleRate, 24)
  header.writeUInt32LE(sampleRate * 2, 28)
  header.writeUInt16LE(2, 32)
  header.writeUInt16LE(16, 34)
  header.write('data', 36)
  header.writeUInt32LE(samples.byteLength, 40)
  return Buffer.concat([header, new Uint8Array(samples.buffer, samples.byteOffset, samples.byteLength)])
}

/** Reads what speech engines write: one channel of 16 bits. */
export function readWav(file: Buffer): Sound {
  const format = findChunk(file, 'fmt ')
  const isSpeech =
    format.readUInt16LE(0) === PCM && format.readUInt16LE(2) === 1 && format.readUInt16LE(14) === 16
  if (!isSpeech) throw new Error('The WAV file holds no single channel of 16 bits.')
  // The copy starts on a whole sample, wherever the chunk lay.
  const bytes = new Uint8Array(findChunk(file, 'data'))
  return { sampleRate: format.readUInt32LE(4), samples: new Int16Array(bytes.buffer, 0, bytes.length >> 1) }
}

function findChunk(file: Buffer, name: string): Buffer {
  const isWav = file.toString('latin1', 0, 4) === 'RIFF' && file.toString('latin1', 8, 12) === 'WAVE'
  for (let start = 12; isWav && start + 8 <= file.length;) {
    const size = file.readUInt32LE(start + 4)
    if (file.toString('latin1', start, start + 4) === name) return file.subarray(start + 8, start + 8 + size)
    start += 8 + size + (size % 2)
  }
  throw new Error('This is no WAV file.')
}
