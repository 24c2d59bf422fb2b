import type { Book } from './book/Book.ts'
import type { Lock } from './book/Lock.ts'
import { PageTexts } from './book/PageTexts.ts'
import { gestureRules, turnRules, wheelRules } from './book/rules.ts'
import type { Settings } from './book/Settings.ts'
import type { Texts } from './book/Texts.ts'
import { addFindingTools, addPageModeTool, addZoomTool } from './controls/coreTools.ts'
import { addFullScreenButton } from './controls/fullScreen.ts'
import { hideToolbarOnPhones } from './controls/hideToolbarOnPhones.ts'
import { Keyboard } from './controls/Keyboard.ts'
import { Notice } from './controls/Notice.ts'
import { PageButtons } from './controls/PageButtons.ts'
import { PageNavigation } from './controls/PageNavigation.ts'
import { Panels } from './controls/Panels.ts'
import { Toolbar } from './controls/Toolbar.ts'
import { ZoomMap } from './controls/ZoomMap.ts'
import { FEATURES, type Feature } from './features/index.ts'
import { PageFiles } from './pages/PageFiles.ts'
import { addPageItems, addReadableText } from './pages/pageLayers.ts'
import { PageSurfaces } from './pages/PageSurfaces.ts'
import { roundedCorners } from './pages/roundedCorners.ts'
import { spineShade } from './pages/spineShade.ts'
import { Signal } from './Signal.ts'
import { BookLayout } from './stage/BookLayout.ts'
import { BookView } from './stage/BookView.ts'
import { CloseUps } from './stage/CloseUps.ts'
import { followBookBody } from './stage/followBookBody.ts'
import { Gestures } from './stage/Gestures.ts'
import { Stage } from './stage/Stage.ts'
import { Wheel } from './stage/Wheel.ts'
import { Zoom, type ZoomLimits } from './stage/Zoom.ts'
import { PageTurner } from './turn/PageTurner.ts'
import { balanceOf, pagesOf, sidesOf, spreadOfPage } from './turn/spreads.ts'
import { TurnPainter } from './turn/TurnPainter.ts'

/** Denser screens show no difference, and their pages would take several times the memory. */
const MOST_DENSITY = 2.5

/** Puts the parts of the viewer together. Each does one thing; what one tells another is written down here. */
export class Viewer {
  /** The reader sees the book: the loading screen has gone. */
  readonly opened = new Signal()
  /** Whatever plays sound stops it. */
  readonly silenced = new Signal()
  readonly settings: Settings
  readonly texts: Texts
  readonly files: PageFiles
  readonly pageTexts: PageTexts
  readonly stage = new Stage()
  readonly surfaces: PageSurfaces
  readonly layout: BookLayout
  readonly view: BookView
  readonly turner: PageTurner
  readonly zoom: Zoom
  readonly gestures: Gestures
  readonly toolbar: Toolbar
  readonly panels: Panels
  readonly navigation: PageNavigation
  readonly notice = new Notice(this.stage)
  private readonly painter: TurnPainter

  constructor(
    readonly book: Book,
    readonly lock: Lock,
    readonly isPhone: boolean,
    firstPage: number
  ) {
    const { stage } = this
    const settings = (this.settings = book.settings)
    const texts = (this.texts = book.texts)
    const pageCount = book.pages.length

    this.files = new PageFiles(book.pages, settings.text('randomString'), lock)
    this.pageTexts = new PageTexts(
      book.data.search_pages ?? [],
      settings.text('searchPositionJS', 'files/search/text_position[%d].js')
    )
    const surfaces = (this.surfaces = new PageSurfaces(this.files))
    this.painter = new TurnPainter(surfaces)
    const layout = (this.layout = new BookLayout(stage, book, isPhone))
    const view = (this.view = new BookView(
      surfaces,
      (page) => `${texts.get('lblPage')} ${this.captionOf(page)}`
    ))
    const turner = (this.turner = new PageTurner(
      surfaces,
      this.painter,
      turnRules(settings),
      (balance) => layout.frame(balance),
      (lying) => view.lay(lying, layout.frame(lying.balance), this.share)
    ))
    const zoom = (this.zoom = new Zoom(stage, () => this.zoomLimits()))
    this.gestures = new Gestures(stage, turner, zoom, gestureRules(settings))
    this.toolbar = new Toolbar(settings, texts, isPhone)
    this.panels = new Panels(stage, texts)
    this.navigation = new PageNavigation(this.toolbar, turner, settings, texts, pageCount, isPhone)

    stage.space.append(view.element, this.painter.canvas)
    stage.root.append(this.toolbar.element)
    stage.root.classList.toggle('fx-phone', isPhone)
    stage.followBackground(settings)
    new Wheel(stage, turner, zoom, wheelRules(settings))
    new Keyboard(turner, zoom, () => settings.flag('supportSerialsZide', true))
    new PageButtons(stage, turner, settings, texts, isPhone)
    const closeUps = new CloseUps(zoom, this.files, surfaces, view.slots)

    layout.changed.on((hasNewSpreads) => {
      stage.root.classList.toggle('fx-two-pages', layout.twoPages)
      this.fitSurfaces()
      view.awaken()
      if (hasNewSpreads) turner.open(layout.spreads(), this.page)
      else turner.refresh()
    })
    turner.turned.on(() => closeUps.clear())
    turner.settled.on(() => {
      view.fillLayers()
      void closeUps.renew()
    })
    turner.isClosed = (page) => lock.isClosed(page)
    turner.refused = (page) => void lock.ask().then((isOpen) => isOpen && turner.turnToPage(page))
    lock.opened.on(() => this.repaint())
    surfaces.painted.on(() => turner.isMoving && turner.refresh())
    this.followPaper()

    const isBoundAtTop = () => layout.boundAtTop
    surfaces.decorate(spineShade(settings, (page) => this.foldAt(page), isBoundAtTop))
    surfaces.decorate(roundedCorners(settings, isBoundAtTop))
    followBookBody(settings, view.element, isPhone)
    settings.follow(
      ['LeftShadowWidth', 'LeftShadowAlpha', 'RightShadowWidth', 'RightShadowAlpha', 'cornerRound'],
      () => this.repaint()
    )

    addFindingTools(this)
    addZoomTool(this)
    addPageModeTool(this)
    for (const feature of FEATURES) this.add(feature)
    addFullScreenButton(this.toolbar)
    hideToolbarOnPhones(this)
    new ZoomMap(this)

    this.fitSurfaces()
    turner.open(layout.spreads(), firstPage)
    this.opened.on(() => {
      addReadableText(this)
      void addPageItems(this)
    })
  }

  /** Whatever is wrong with one part of a book, such as its bookmarks, must not keep the pages from the reader. */
  private add(feature: Feature) {
    try {
      feature(this)
    } catch (error) {
      console.error(error)
    }
  }

  /** Resolves when the pages in sight have a picture, if only a rough one. */
  async firstPages() {
    const { turner, surfaces } = this
    const isMissing = () =>
      sidesOf(turner.spread).some(({ page, side }) => surfaces.get(page, side).quality === 'blank')
    while (isMissing()) await surfaces.painted.next()
  }

  /** Draws all pages anew, after something that shows on every one of them. */
  repaint() {
    this.surfaces.renew()
  }

  /** The first page in sight. */
  get page(): number {
    return pagesOf(this.turner.spread)[0] ?? 1
  }

  captionOf = (page: number) => this.navigation.captionOf(page)

  /** How much of the book is behind the reader. */
  private get share(): number {
    return this.turner.index / Math.max(1, this.turner.spreads.length - 1)
  }

  private foldAt(page: number): number {
    if (!this.layout.twoPages) return 0
    const { spreads } = this.turner
    return balanceOf(spreads[spreadOfPage(spreads, page)]) === 0 ? 1 : 0.4
  }

  private fitSurfaces() {
    const { pageWidth, pageHeight } = this.layout.frame(0)
    const density = Math.min(MOST_DENSITY, window.devicePixelRatio || 1)
    this.surfaces.change({ width: pageWidth, height: pageHeight, density })
    this.painter.resize(this.stage.width, this.stage.height, density)
  }

  private zoomLimits(): ZoomLimits {
    const { settings } = this
    const { pageWidth } = this.layout.frame(0)
    const most = Math.max(2, settings.number('maxZoomWidth', 3315) / pageWidth)
    const scaleOf = (width: number) => Math.min(most, Math.max(1.5, width / pageWidth))
    return {
      most,
      byButton: scaleOf(settings.number('defaultZoomWidth', 1000)),
      // 0 leaves it to the viewer.
      byHand: scaleOf(settings.number('middleZoomWidth', 0) || Math.max(1500, pageWidth * 2))
    }
  }

  private followPaper() {
    const { settings, surfaces, painter } = this
    settings.follow(['pageBackgroundColor', 'bookPageStretch', 'pageHighlightType'], () => {
      surfaces.change({
        paper: settings.colour('pageBackgroundColor') || '#ffffff',
        stretch: settings.flag('bookPageStretch')
      })
      painter.glossy = settings.choice('pageHighlightType', ['book', 'magazine'], 'book') === 'magazine'
    })
  }
}
