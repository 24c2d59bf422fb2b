import { windowFactory } from './windowFactory.ts'

/** On macOS, starting the program again shows the running one, with the editor window in front. */
export async function restoreMacWindows() {
  for (const window of [windowFactory.getMainWindow(), windowFactory.getEditorWindow()]) await window?.focus()
}
