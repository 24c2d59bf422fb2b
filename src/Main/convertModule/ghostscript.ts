import path from 'node:path'
import { ErrorReturnData, ReturnData } from '@share/misc/returnData.ts'
import type { Channels } from '../channels.ts'
import { PUBLIC_PATH } from '../filePath/index.ts'
import { logger } from '../logger/index.ts'
import { startProgram } from '../utils/index.ts'
import { errorText } from './convertErrors.ts'

const IS_WINDOWS_HOST = process.platform === 'win32'

/** The user's Ghostscript: whether its folder can be reached, and where it finds fonts. */
export function addGSListener(channels: Channels) {
  // Outside Windows the system's Ghostscript is reached through launchers of the Windows name.
  if (!IS_WINDOWS_HOST) {
    const launchers = path.join(PUBLIC_PATH, 'gs/system/bin')
    process.env.PATH = [process.env.PATH, launchers].filter(Boolean).join(path.delimiter)
  }
  channels.handle('GS_IN_ENV_VARS', (_window, folder: string) =>
    process.env.PATH?.includes(folder)
      ? new ReturnData(true)
      : new ErrorReturnData('gs not found in windows environment variables')
  )
  channels.handle('SET_GS_FONT_PATH', setGSFontPath)
}

async function setGSFontPath() {
  // Other systems tell Ghostscript their fonts themselves.
  if (!IS_WINDOWS_HOST || process.env.PATH?.includes('GS_FONTPATH')) return new ReturnData(true)
  try {
    const setx = startProgram('C:\\Windows\\System32\\setx.exe', ['GS_FONTPATH', 'C:\\Windows\\Fonts'])
    const { code, errorOutput } = await setx.finished
    if (code !== 0 || errorOutput) throw new Error(errorOutput || `setx ended with ${code}`)
    return new ReturnData(true)
  } catch (error) {
    logger.error('fail to set gs_fonts: ' + errorText(error))
    return new ErrorReturnData('Fail to Set Font')
  }
}
