/** Beginnings of log lines, and the texts of failures. */
export const ERROR_TTS = {
  获取系统语音: 'TTS:',
  语音合成: 'TTS START:',
  获取系统语音角色失败: 'TTS: FAIL TO GET ROLE',
  语音合成失败: 'TTS: FAIL TO TTS!',
  WAV转MP3失败: 'TTS: FAIL TO CONVERT WAV TO MP3'
} as const
