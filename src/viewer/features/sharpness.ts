import type { Feature } from './index.ts'

/** How much of each pixel's difference from its neighbours is added, by the setting that asks for it. */
const AMOUNTS = { canvasRender: 0.12, textClarityEnhancement: 0.22, textSharpening: 0.35 }
const KEYS = Object.keys(AMOUNTS) as (keyof typeof AMOUNTS)[]

/** Sharper letters, at the price of some more work for each page. */
export const addSharpness: Feature = (viewer) => {
  const { settings, surfaces } = viewer
  const filter = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
  filter.setAttribute('width', '0')
  filter.setAttribute('height', '0')
  filter.style.position = 'absolute'
  let amount = 0

  settings.follow(KEYS, () => {
    amount = Math.max(0, ...KEYS.filter((key) => settings.flag(key)).map((key) => AMOUNTS[key]))
    const edge = -amount
    const kernel = `0 ${edge} 0 ${edge} ${1 + 4 * amount} ${edge} 0 ${edge} 0`
    filter.innerHTML = `<filter id="fx-sharpen" color-interpolation-filters="sRGB"><feConvolveMatrix order="3" preserveAlpha="true" kernelMatrix="${kernel}"/></filter>`
    if (amount) document.body.append(filter)
    else filter.remove()
    viewer.repaint()
  })
  // Pages always come blurred first and sharp as soon as they can.
  settings.reads('highDefinitionConversion')
  surfaces.decorate((context, _page, size) => {
    if (!amount) return
    context.filter = 'url(#fx-sharpen)'
    context.drawImage(context.canvas, 0, 0, size.width, size.height)
  })
}
