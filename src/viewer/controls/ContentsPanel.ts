import type { OutlineEntry } from '@share/book/blocks.ts'
import { openAddress } from '../book/addresses.ts'
import type { Settings } from '../book/Settings.ts'
import type { Texts } from '../book/Texts.ts'
import { element } from '../dom.ts'
import type { PageTurner } from '../turn/PageTurner.ts'
import { pagesOf } from '../turn/spreads.ts'
import { icon } from './icons.ts'
import type { Panel } from './Panels.ts'

const NONE = { page: 0, row: null as HTMLElement | null }

/** The table of contents: a tree that folds, with a search of its own. */
export class ContentsPanel implements Panel {
  readonly title = 'btnBookMark'
  readonly className = 'fx-contents'

  private readonly rows: { page: number; row: HTMLElement }[] = []

  constructor(
    private readonly outline: OutlineEntry[],
    private readonly turner: PageTurner,
    private readonly settings: Settings,
    private readonly texts: Texts,
    private readonly captionOf: (page: number) => string
  ) {}

  render(body: HTMLElement) {
    const tree = this.list(this.outline)
    const search = element('input', {
      type: 'search',
      class: 'fx-field',
      placeholder: this.texts.get('searchTocPlaceholder'),
      'aria-label': this.texts.get('ariaSearchTableOfContents'),
      input: () => filter(tree, search.value.trim().toLocaleLowerCase())
    })
    this.settings.follow(['isTabelOfContentSearchBarVisible'], () => {
      search.hidden = !this.settings.flag('isTabelOfContentSearchBarVisible', true)
    })
    this.settings.follow(['isHideTabelOfContentNodes'], () => {
      const folded = this.settings.flag('isHideTabelOfContentNodes', true)
      tree.querySelectorAll('details').forEach((details) => (details.open = !folded))
    })
    body.append(search, tree)
    this.turner.turned.on(() => this.mark())
  }

  shown() {
    this.mark()
  }

  /** The entry that the open pages belong to: the last one that begins on them or before. */
  private mark() {
    const last = Math.max(...pagesOf(this.turner.spread))
    const current = this.rows
      .filter(({ page }) => page <= last)
      .reduce((best, entry) => (entry.page >= best.page ? entry : best), NONE)
    for (const { row } of this.rows) row.toggleAttribute('aria-current', row === current.row)
  }

  private list(entries: OutlineEntry[]): HTMLElement {
    return element('ul', {}, ...entries.map((entry) => this.entry(entry)))
  }

  private entry(entry: OutlineEntry): HTMLElement {
    const page = Number(entry.page)
    const row = element(
      'button',
      { type: 'button', class: 'fx-entry', click: (event: Event) => this.open(entry, event) },
      element('span', {}, entry.caption),
      page ? element('small', {}, this.captionOf(page)) : icon('external')
    )
    if (page) this.rows.push({ page, row })
    if (!entry.children?.length) return element('li', {}, row)
    return element(
      'li',
      {},
      element('details', {}, element('summary', {}, icon('expand'), row), this.list(entry.children))
    )
  }

  private open({ page, url }: OutlineEntry, event: Event) {
    // The entry stands in the heading of its sub-entries, which a click would fold.
    event.preventDefault()
    if (Number(page)) this.turner.turnToPage(Number(page))
    else if (url) openAddress(url, this.settings.choice('OpenWindow', ['Blank', 'Self'], 'Blank'))
  }
}

/** Shows the entries whose text or sub-entries hold what was typed. */
function filter(list: Element, wanted: string): boolean {
  let found = false
  for (const item of list.children) {
    const caption = item.querySelector('.fx-entry span')?.textContent?.toLocaleLowerCase() ?? ''
    const details = item.querySelector('details')
    const isInside = details ? filter(details.querySelector('ul')!, wanted) : false
    const isShown = caption.includes(wanted) || isInside
    ;(item as HTMLElement).hidden = !isShown
    if (details && wanted && isInside) details.open = true
    found ||= isShown
  }
  return found
}
