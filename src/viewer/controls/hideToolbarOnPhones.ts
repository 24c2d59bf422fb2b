import type { Viewer } from '../Viewer.ts'

const REST = 4000

/** On phones the toolbar gives way to the page after a while; a tap on the page brings it back or sends it away. */
export function hideToolbarOnPhones(viewer: Viewer) {
  const { stage, settings, gestures, turner, panels, isPhone } = viewer
  if (!isPhone) return
  let timer = 0
  const setCalm = (isCalm: boolean) => {
    clearTimeout(timer)
    stage.root.classList.toggle('fx-calm', isCalm)
    if (!isCalm && !settings.flag('toolbarAlwaysShow'))
      timer = window.setTimeout(() => setCalm(!panels.isOpen()), REST)
  }
  gestures.tapped.on(() => {
    if (panels.isOpen()) panels.close()
    else if (!settings.flag('toolbarAlwaysShow')) setCalm(!stage.root.classList.contains('fx-calm'))
  })
  turner.turned.on(() => !settings.flag('toolbarAlwaysShow') && turner.isMoving && setCalm(true))
  // Whoever has chosen a page in a panel wants to see it.
  turner.turned.on(() => panels.close())
  settings.follow(['toolbarAlwaysShow'], () => setCalm(false))
  viewer.opened.on(() => setCalm(false))
}
