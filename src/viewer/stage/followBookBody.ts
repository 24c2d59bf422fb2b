import type { Settings } from '../book/Settings.ts'

/** The edges of the pages beneath the open ones, in pixels at their thickest. */
const THICKNESS = { none: 0, thin: 4, thick: 8 }

/** What the book is made of around its pages: the stack beneath them, the boards of a hard cover, round corners. */
export function followBookBody(settings: Settings, book: HTMLElement, isPhone: boolean) {
  const { style } = book
  settings.follow(['thicknessWidthType', 'thicknessColor', 'showThicknessOnMobile', 'ZideStyle'], () => {
    const kind = settings.choice('thicknessWidthType', ['none', 'thin', 'thick'], 'thick')
    const slides = settings.text('ZideStyle') === 'Slide'
    const isShown = !slides && (!isPhone || settings.flag('showThicknessOnMobile'))
    style.setProperty('--thickness', `${isShown ? THICKNESS[kind] : 0}px`)
    style.setProperty('--stack', settings.colour('thicknessColor') || '#ffffff')
  })
  settings.follow(
    ['HardPageEnable', 'outerCoverBorder', 'hardCoverBorderWidth', 'borderColor', 'cornerRound'],
    () => {
      const hasBoards = settings.flag('HardPageEnable') && settings.flag('outerCoverBorder', true)
      style.setProperty('--cover', `${hasBoards ? settings.number('hardCoverBorderWidth', 8) : 0}px`)
      style.setProperty('--cover-colour', settings.colour('borderColor') || '#572f0d')
      style.setProperty('--corner', `${settings.number('cornerRound', 8)}px`)
    }
  )
  settings.follow(['ShowTopLeftShadow'], () => {
    style.setProperty(
      '--top-left-shadow',
      settings.flag('ShowTopLeftShadow') ? 'rgba(0, 0, 0, .4)' : 'transparent'
    )
  })
}
