import { mkdir } from 'node:fs/promises'
import path from 'node:path'
import { ErrorReturnData, ReturnData } from '@share/misc/returnData.ts'
import type { SpokenFiles } from '@share/moduleTypes/voice.ts'
import { RELATIVE_ASSISTANT_DIR } from '@share/paths/folderNames.ts'
import type { Channels } from '../channels.ts'
import { logger } from '../logger/index.ts'
import { getVoices } from './getVoices.ts'
import { ERROR_TTS } from './ttsErrors.ts'
import { txt2Voice } from './txt2Voice.ts'

const inBook = (file: string) => `${RELATIVE_ASSISTANT_DIR}/${path.basename(file)}`

export function addTTSListener(channels: Channels) {
  channels.handle('TTS_GET_LIST', async () => {
    try {
      return new ReturnData(await getVoices())
    } catch (error) {
      logger.error(`${ERROR_TTS.获取系统语音角色失败}: ${(error as Error).message}`)
      return new ErrorReturnData(ERROR_TTS.获取系统语音角色失败)
    }
  })

  channels.handle('TTS_GET_VOICE', async (_window, request, outputDir) => {
    await mkdir(outputDir, { recursive: true })
    try {
      const { lrc, voice } = await txt2Voice(request, outputDir)
      return new ReturnData<SpokenFiles>({ lrc: inBook(lrc), voice: inBook(voice) })
    } catch (error) {
      const { message } = error as Error
      logger.error(`${ERROR_TTS.语音合成失败}: ${message}`)
      return new ErrorReturnData(message)
    }
  })
}
