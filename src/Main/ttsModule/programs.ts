import { mkdir, mkdtemp } from 'node:fs/promises'
import path from 'node:path'
import { FOLDER_PATH, PUBLIC_PATH } from '../filePath/index.ts'
import { remove, type ProgramResult } from '../utils/index.ts'

export const TTS = path.join(PUBLIC_PATH, 'voice', 'Win_TTS.exe')
export const TTS_OLD = path.join(PUBLIC_PATH, 'voice', 'Text2Audio.exe')
export const LAME_EXT = path.join(PUBLIC_PATH, 'voice', 'toMp3', 'lame.exe')

/** Each request works in a folder of its own, so that none ever finds, or deletes, what another has left. */
export async function inScratchFolder<Result>(work: (folder: string) => Promise<Result>): Promise<Result> {
  const { TTS_PATH } = FOLDER_PATH()
  await mkdir(TTS_PATH, { recursive: true })
  const folder = await mkdtemp(path.join(TTS_PATH, 'voice'))
  try {
    return await work(folder)
  } finally {
    await remove(folder).catch(() => {})
  }
}

/** Options and their values as the log shows them. */
export const commandText = (args: string[]) =>
  args.map((arg, index) => (index % 2 ? `"${arg}"` : arg)).join(' ')

/** What a program that failed said last, else how it ended. */
export const failureText = ({ code, errorOutput }: ProgramResult) =>
  errorOutput.trim().split('\n').at(-1) || (code === null ? 'The program crashed.' : `Exit status ${code}.`)
