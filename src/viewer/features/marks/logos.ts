import { safeAddress, typedAddress } from '@viewer/book/addresses.ts'
import { element, setAttributes } from '@viewer/dom.ts'
import type { Viewer } from '@viewer/Viewer.ts'
import type { Feature } from '../Feature.ts'

/** How high a large logo is without a size of its own. */
const LARGE_HEIGHT = 55

/** The author's small logo on the toolbar and the large one in a corner of the stage. */
export const addLogos: Feature = (viewer) => {
  addSmallLogo(viewer)
  addLargeLogo(viewer)
}

function addSmallLogo({ settings, toolbar, stage, isPhone }: Viewer) {
  const logo = element('a', { class: 'fx-logo fx-control', target: '_blank', rel: 'noopener' })
  const parent = isPhone ? stage.root : toolbar.brand
  settings.follow(['appLogoIcon', 'appLogoLinkURL', 'logoHeight', 'logoPadding', 'logoTop'], () => {
    const height = settings.number('logoHeight', 40)
    fill(logo, settings.text('appLogoIcon'), settings.text('appLogoLinkURL'), `height:${height}px`)
    logo.style.marginLeft = `${settings.number('logoPadding', 0)}px`
    logo.style.marginTop = `${settings.number('logoTop', 0)}px`
    if (logo.firstChild) parent.prepend(logo)
    else logo.remove()
  })
}

function addLargeLogo({ settings, stage }: Viewer) {
  const logo = element('a', { class: 'fx-large-logo fx-control', target: '_blank', rel: 'noopener' })
  const keys = ['appLargeLogoIcon', 'appLargeLogoURL', 'isFixLogoSize', 'logoFixWidth', 'logoFixHeight']
  settings.follow([...keys, 'LargeLogoPosition'], () => {
    const [width, height] = [settings.number('logoFixWidth', 0), settings.number('logoFixHeight', 0)]
    const isFixed = settings.flag('isFixLogoSize') && (width || height)
    const size = isFixed
      ? `width:${width ? `${width}px` : 'auto'};height:${height ? `${height}px` : 'auto'}`
      : `height:${LARGE_HEIGHT}px`
    fill(logo, settings.text('appLargeLogoIcon'), settings.text('appLargeLogoURL'), size)
    logo.dataset.position = settings.choice(
      'LargeLogoPosition',
      ['top-left', 'bottom-left', 'top-right', 'bottom-right'],
      'top-left'
    )
    if (logo.firstChild) stage.desk.append(logo)
    else logo.remove()
  })
}

function fill(logo: HTMLAnchorElement, picture: string, link: string, style: string) {
  const address = typedAddress(link)
  const file = safeAddress(picture)
  setAttributes(logo, { href: address })
  logo.replaceChildren(...(file ? [element('img', { src: file, style, alt: address ?? '' })] : []))
}
