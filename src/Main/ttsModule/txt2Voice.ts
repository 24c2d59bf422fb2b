import { writeFile } from 'node:fs/promises'
import path from 'node:path'
import type { SpeechRequest, SpokenFiles } from '@share/moduleTypes/voice.ts'
import { uniqueTime } from '@share/tools/uniqueId.ts'
import { logger } from '../logger/index.ts'
import { copyAsNew, startProgram } from '../utils/index.ts'
import { failureText, inScratchFolder, LAME_EXT } from './programs.ts'
import { speakToWav } from './speakToWav.ts'
import { ERROR_TTS } from './ttsErrors.ts'

/** Speaks a text into a new MP3 file in the folder, and lays the text beside it as its caption. */
export const txt2Voice = ({ name, content }: SpeechRequest, outputDir: string): Promise<SpokenFiles> =>
  inScratchFolder(async (folder) => {
    const [textFile, wavFile, mp3File] = ['v_c.txt', 'v_w.wav', 'v_w_voice.mp3'].map((file) =>
      path.join(folder, file)
    )
    await writeFile(textFile, content)
    await speakToWav({ voice: name, textFile, wavFile })
    await encode(wavFile, mp3File)

    const stem = path.join(outputDir, `${uniqueTime()}_voice`)
    const files = { lrc: `${stem}.lrc`, voice: `${stem}.mp3` }
    await copyAsNew(textFile, files.lrc)
    await copyAsNew(mp3File, files.voice)
    return files
  })

async function encode(wavFile: string, mp3File: string) {
  try {
    const args = ['-q0', '-b128', wavFile, mp3File]
    const result = await startProgram(LAME_EXT, args, { cwd: path.dirname(wavFile) }).finished
    if (result.code !== 0) throw new Error(failureText(result))
  } catch (error) {
    const { message } = error as Error
    logger.error(`${ERROR_TTS.WAV转MP3失败}: ${message}`)
    throw new Error(ERROR_TTS.WAV转MP3失败 + message, { cause: error })
  }
}
