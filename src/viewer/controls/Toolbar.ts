import type { Settings } from '../book/Settings.ts'
import type { Texts } from '../book/Texts.ts'
import { element } from '../dom.ts'
import { icon, type IconName } from './icons.ts'

/** The names under which a book stores the order of its buttons on phones. */
export type ToolId =
  | 'thumb'
  | 'table'
  | 'goto'
  | 'zoom'
  | 'bookmark'
  | 'number'
  | 'sound'
  | 'search'
  | 'print'
  | 'annotation'
  | 'wechat'
  | 'email'
  | 'btnshare'
  | 'download'
  | 'language'
  | 'home'
  | 'autoflip'
  | 'select'
  | 'about'
  | 'doublesinglepage'

export interface Tool {
  /** Its name in the book's order of buttons; tools without one come last on phones. */
  id?: ToolId
  icon: IconName
  /** Key of the text that names the button. */
  text: string
  /** Where it stands on a wide toolbar. */
  group: 'start' | 'end'
  /** The switch in the book's settings that shows it. */
  setting?: string
  /** A picture of the book's own in place of the icon. */
  pictureSetting?: string
  run(button: HTMLButtonElement): void
}

const BUTTON_WIDTH = 44

/** The bar below the book. Tools that find no room are reached through "More". */
export class Toolbar {
  readonly element = element('nav', { class: 'fx-toolbar fx-on-bar fx-control' })
  /** Room for a logo before the tools. */
  readonly brand = element('div', { class: 'fx-brand' })
  private readonly start = element('div', { class: 'fx-tools' })
  private readonly middle = element('div', { class: 'fx-tools fx-middle' })
  private readonly end = element('div', { class: 'fx-tools fx-end' })
  private readonly menu = element('div', { class: 'fx-menu fx-on-menu', hidden: true })
  private readonly more: HTMLButtonElement
  private readonly tools: { tool: Tool; button: HTMLButtonElement }[] = []
  private isArranging = false

  constructor(
    private readonly settings: Settings,
    private readonly texts: Texts,
    private readonly isPhone: boolean
  ) {
    this.more = this.button('more', 'btnMore', () => this.toggleMenu())
    this.more.setAttribute('aria-haspopup', 'true')
    this.element.append(this.start, this.middle, this.end, this.menu)
    this.element.classList.toggle('fx-phone', isPhone)
    this.element.setAttribute('aria-label', texts.get('ariaPage'))
    settings.follow(['ToolBarVisible'], () => (this.element.hidden = !settings.flag('ToolBarVisible', true)))
    this.element.addEventListener('keydown', (event) => {
      if (event.key !== 'Escape' || this.menu.hidden) return
      event.stopPropagation()
      this.toggleMenu(false)
      this.more.focus()
    })
    const resized = new ResizeObserver(() => this.arrange())
    resized.observe(this.element)
    resized.observe(this.brand)
    document.addEventListener('pointerdown', (event) => {
      if (!this.menu.contains(event.target as Node) && !this.more.contains(event.target as Node))
        this.toggleMenu(false)
    })
  }

  /** Its menu is open, or the reader types or steps through it by keys. */
  get isInUse() {
    return !this.menu.hidden || this.element.querySelector(':focus-visible') !== null
  }

  add(tool: Tool): HTMLButtonElement {
    const button = this.button(tool.icon, tool.text, () => {
      this.toggleMenu(false)
      tool.run(button)
    })
    this.tools.push({ tool, button })
    if (tool.setting) this.settings.follow([tool.setting], () => this.arrangeSoon())
    const { pictureSetting } = tool
    if (pictureSetting) {
      this.settings.follow([pictureSetting], () => {
        const picture = this.settings.text(pictureSetting)
        button.replaceChildren(picture ? element('img', { src: picture, alt: '' }) : icon(tool.icon))
      })
    }
    this.arrangeSoon()
    return button
  }

  /** What always stands in the middle: the way from page to page. */
  addToMiddle(...controls: HTMLElement[]) {
    this.middle.append(...controls)
  }

  /** A button of the toolbar's kind, named and explained by one of the book's texts. */
  button(name: IconName, text: string, run: () => void): HTMLButtonElement {
    const button = element('button', { type: 'button', class: 'fx-button', click: run }, icon(name))
    this.name(button, text)
    this.texts.changed.on(() => this.name(button, button.dataset.text ?? text))
    return button
  }

  /** Changes a button's picture and name, as when a sound is switched off. */
  relabel(button: HTMLButtonElement, name: IconName, text: string) {
    button.replaceChildren(icon(name))
    this.name(button, text)
  }

  private name(button: HTMLButtonElement, text: string) {
    const label = this.texts.get(text)
    button.dataset.text = text
    button.dataset.tip = label
    button.setAttribute('aria-label', label)
  }

  /** Once for all the tools that come together. */
  private arrangeSoon() {
    if (this.isArranging) return
    this.isArranging = true
    queueMicrotask(() => {
      this.isArranging = false
      this.arrange()
    })
  }

  private arrange() {
    const width = this.element.clientWidth
    if (!width) return
    const shown = this.tools.filter(({ tool }) => !tool.setting || this.settings.flag(tool.setting))
    const ordered = this.isPhone ? inBookOrder(shown, this.settings.list('buttonsSortXML')) : shown
    const room = Math.floor((width - 24 - this.brand.offsetWidth - this.middle.offsetWidth) / BUTTON_WIDTH)
    const places = Math.max(1, room - 1)
    // On a wide toolbar the last tool stays: it shows the book on the full screen.
    const spared = this.isPhone ? [] : ordered.slice(-1)
    const fitting =
      ordered.length <= room ? ordered : [...ordered.slice(0, places - spared.length), ...spared]
    const half = Math.ceil(fitting.length / 2)
    const isAtStart = (tool: Tool, place: number) => (this.isPhone ? place < half : tool.group === 'start')
    this.start.replaceChildren(
      this.brand,
      ...fitting.filter(({ tool }, i) => isAtStart(tool, i)).map(({ button }) => button)
    )
    this.end.replaceChildren(
      ...fitting.filter(({ tool }, i) => !isAtStart(tool, i)).map(({ button }) => button)
    )
    const rest = ordered.filter((entry) => !fitting.includes(entry))
    this.menu.replaceChildren(...rest.map(({ button }) => button))
    if (rest.length) this.end.append(this.more)
  }

  private toggleMenu(open = this.menu.hidden) {
    this.menu.hidden = !open
    this.more.setAttribute('aria-expanded', String(open))
  }
}

function inBookOrder<Entry extends { tool: Tool }>(entries: Entry[], order: unknown[]): Entry[] {
  const place = ({ tool }: Entry) => {
    const found = tool.id ? order.indexOf(tool.id) : -1
    return found < 0 ? order.length : found
  }
  return [...entries].sort((one, other) => place(one) - place(other))
}
