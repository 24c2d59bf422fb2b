import { toggleHomePage } from '../router.ts'
import { openPro } from './openProject.ts'

/** Opens a project file and shows the workspace. When it can't be opened, the window stays where it is. */
export async function openInWorkspace(projectPath: string) {
  const reply = await openPro(projectPath)
  if (reply.status === 1) await toggleHomePage(false)
  return reply
}
