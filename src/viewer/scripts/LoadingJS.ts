/** LoadingJS.js: what the reader sees until the first pages stand. It runs before anything else and decodes nothing. */
import { element } from '../dom.ts'
import css from '../style/loading.css'

const BLINK = 500

export class LoadingScreen {
  private readonly started = performance.now()
  private readonly screen = element('div', { class: 'fx-loading' })
  private readonly config = window.htmlConfig?.loadingConfig
  private video: Promise<void> = Promise.resolve()

  constructor() {
    const { config, screen } = this
    screen.style.backgroundColor = config?.loadingBackground || '#323232'
    screen.style.color = config?.loadingCaptionColor || '#dddddd'
    if (config?.loadingPicture) {
      const height = `height: ${Number(config.loadingPictureHeight) || 150}px`
      screen.append(element('img', { src: config.loadingPicture, alt: '', style: height }))
    }
    const size = `font-size: ${Number(config?.loadingCaptionFontSize) || 20}px`
    screen.append(element('p', { style: size }, config?.loadingCaption || document.title))
    if (isOn(config?.showLoadingGif))
      screen.append(element('div', { class: 'fx-progress', role: 'progressbar' }))
    if (config?.loadingVideo) this.video = this.offerVideo(config.loadingVideo)
    document.head.append(element('style', {}, css))
    document.body.append(screen)
  }

  /** The book is ready. Resolves once the screen has given way to it. */
  async finish() {
    const least = Number(this.config?.loadingDisplayTime) || 0
    const stood = performance.now() - this.started
    const left = least * 1000 - stood
    if (left > 0) await new Promise((resolve) => setTimeout(resolve, left))
    // Now only the reader keeps the book waiting.
    this.screen.querySelector('.fx-progress')?.remove()
    await this.video
    // Who has hardly seen the screen needn't see it fade.
    if (left <= 0 && stood < BLINK) this.screen.style.transitionDuration = '0.1s'
    this.screen.classList.add('fx-gone')
    setTimeout(() => this.screen.remove(), 400)
  }

  /** Asks or tells the reader something in place of the animation. */
  show(...content: HTMLElement[]) {
    this.screen.querySelector('.fx-progress')?.remove()
    this.screen.append(...content)
  }

  /** A click starts the video; the book shows after it, or when the reader has seen enough. */
  private offerVideo(address: string): Promise<void> {
    const { config, screen } = this
    const play = element('button', { type: 'button', class: 'fx-play', 'aria-label': '▶' })
    screen.append(play)
    return new Promise((resolve) => {
      const end = () => resolve()
      play.onclick = () => {
        const video = element('video', {
          src: address,
          poster: config?.loadingVideoCover || null,
          // Filling the window must not stretch people's faces.
          style: `object-fit: ${config?.loadingVideoObjectFit === 'contain' ? 'contain' : 'cover'}`,
          controls: true,
          playsinline: true,
          ended: end,
          error: end
        })
        const skip = element(
          'button',
          { type: 'button', class: 'fx-skip', 'aria-label': '×', click: end },
          '×'
        )
        screen.replaceChildren(video, isOn(config?.isCloseVideoButtonVisible) ? skip : '')
        void video.play()
      }
    })
  }
}

/** The block is written before the settings are decoded, so its switches may still be texts. */
const isOn = (value: unknown) => !['no', 'hide', 'false', '0'].includes(String(value ?? true).toLowerCase())

/** The first page's small picture sets out at once, while the viewer itself is still under way. */
function fetchFirstPage() {
  const file = window.htmlConfig?.leafcast_pages?.[0]?.t
  if (!/^https?:/.test(location.protocol) || !file || !/\.(jpe?g|png)$/i.test(file)) return
  document.head.append(element('link', { rel: 'preload', as: 'fetch', crossorigin: 'anonymous', href: file }))
}

window.loadingScreen = new LoadingScreen()
fetchFirstPage()
