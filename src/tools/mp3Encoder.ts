/** Turns speech into MP3: [-q<quality>] [-b<kbit/s>] <wav> <mp3>. The encoder has one quality only. */
import { readFile, writeFile } from 'node:fs/promises'
import { runProgram } from './commandLine.ts'
import { toMp3, type Bitrate } from './speech/mp3.ts'
import { readWav } from './speech/wav.ts'

void runProgram(async (args) => {
  const [wavFile, mp3File] = args.filter((arg) => !/^-[qb]\d+$/.test(arg))
  if (!mp3File) throw new Error('A WAV file and an MP3 file are needed.')
  const bitrate = Number(args.find((arg) => /^-b\d+$/.test(arg))?.slice(2) ?? 128) as Bitrate
  await writeFile(mp3File, await toMp3(readWav(await readFile(wavFile)), bitrate))
})
