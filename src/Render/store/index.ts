import { createPinia } from 'pinia'
import { useEditor } from './Editor'
import { useHome } from './Home'
import { useMain } from './Main'
import { usePrimarySider } from './PrimarySider'
import { useSecondarySider } from './SecondarySider'
import { useToolBar } from './ToolBar'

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
