import { createPinia } from 'pinia'
import { useEditor } from './Editor.ts'
import { useHome } from './Home.ts'
import { useMain } from './Main.ts'
import { usePrimarySider } from './PrimarySider.ts'
import { useSecondarySider } from './SecondarySider.ts'
import { useToolBar } from './ToolBar.ts'

export const pinia = createPinia()

/** The window's state: `store.Main.lang` reads a field, `store.Main.SET_APP_LANG('fr')` makes a change. */
export const store = {
  Main: useMain(pinia),
  SecondarySider: useSecondarySider(pinia),
  ToolBar: useToolBar(pinia),
  Home: useHome(pinia),
  Editor: useEditor(pinia),
  PrimarySider: usePrimarySider(pinia)
}
