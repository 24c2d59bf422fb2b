import { renderResourcePath } from '@share/paths/renderResourcePath.ts'
import { hostChannels } from './hostServices.ts'

/** Refills the window's record of places: at start, on each way home and after every change of the preferences. */
export async function refreshSystemPaths(): Promise<void> {
  try {
    const paths = await hostChannels.request('GET_SYSTEM_PATH_INFO')
    renderResourcePath.init(paths.publicPath)
    renderResourcePath.updateSystemPath(paths)
  } catch (error) {
    console.error('beforeEnter:', error)
  }
}
