import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'
import { ErrorReturnData, ReturnData } from '@share/misc/returnData.ts'
import type { Rect } from '@share/moduleTypes/rect.ts'
import type { ShellWindow } from '../../shell/index.ts'
import type { Channels } from '../channels.ts'

/** Always takes the main window's picture, whichever window asks. */
export function addHeaderListener(channels: Channels, window: ShellWindow) {
  channels.handle('CAPTURE_PAGE', (_from, savePath, rect) =>
    screenShot(window, savePath, rect).then(
      (file) => new ReturnData(file),
      (error: Error) => new ErrorReturnData(error.message)
    )
  )
}

/** Writes a rectangle of the window's page as PNG or, for any other ending, as JPEG. */
export async function screenShot(
  window: Pick<ShellWindow, 'capture'>,
  savePath: string,
  rect: Rect
): Promise<string> {
  try {
    const isPng = /\.png(\?.*)?$/i.test(savePath)
    const image = await (isPng ? window.capture(rect, 'png') : window.capture(rect, 'jpeg', 100))
    await mkdir(path.dirname(savePath), { recursive: true })
    await writeFile(savePath, image)
    return savePath
  } catch (error) {
    console.error('保存截图失败:', error)
    throw error
  }
}
