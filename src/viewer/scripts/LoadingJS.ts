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
    screen.style.background = config?.loadingBackground || '#323232'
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

  private offerVideo(address: string): Promise<void> {
    const play = element('button', { type: 'button', class: 'fx-play', 'aria-label': '▶' })
    this.screen.append(play)
    return new Promise((resolve) => {
      play.onclick = () => {
        const video = element('video', {
          src: address,
          controls: true,
          playsinline: true,
          ended: () => resolve()
        })
        video.onerror = () => resolve()
        this.screen.replaceChildren(video)
        void video.play()
      }
    })
  }
}

/** The block is written before the settings are decoded, so its switches may still be texts. */
const isOn = (value: unknown) => !['no', 'hide', 'false', '0'].includes(String(value ?? true).toLowerCase())

window.loadingScreen = new LoadingScreen()
