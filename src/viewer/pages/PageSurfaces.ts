import { Signal } from '../Signal.ts'
import { loadPicture, type DecodedPicture, type LoadedPicture } from './decode.ts'
import type { PageFiles } from './PageFiles.ts'
import { PageSurface, type PageDecoration, type PageLook, type Quality, type Side } from './PageSurface.ts'

export interface WantedPage {
  page: number
  side: Side
}

/** How many pages stay ready beside those that are wanted. */
const SPARE = 4
/** A window being resized changes the look at every frame; pages are drawn anew once it rests. */
const REST = 120

/**
 * Keeps the pages around the reader ready to be shown. The rule: pages in sight first, then the ones after them, then
 * the ones before; one at a time, and none while paper moves, since decoding a large page can hold a frame up.
 */
export class PageSurfaces {
  /** A page got its picture, or a better one. */
  readonly painted = new Signal<PageSurface>()
  look: PageLook = { width: 1, height: 1, density: 1, paper: '#ffffff', stretch: false, decorations: [] }
  private readonly surfaces = new Map<string, PageSurface>()
  /** Pictures under way, and those that wait to be drawn. */
  private readonly files = new Map<PageSurface, Promise<LoadedPicture>>()
  private wanted: WantedPage[] = []
  private inSight = 0
  private isWorking = false
  private isStill = true
  private restTimer = 0

  constructor(private readonly pageFiles: PageFiles) {}

  get(page: number, side: Side): PageSurface {
    const name = page + side
    let surface = this.surfaces.get(name)
    if (!surface) {
      surface = new PageSurface(page, side)
      surface.paint(null, 'blank', this.look)
    }
    // Put at the end again: the first surfaces are always those unused for longest.
    this.surfaces.delete(name)
    this.surfaces.set(name, surface)
    return surface
  }

  /** Bytes that the pages kept ready take. */
  get memory() {
    return [...this.surfaces.values()].reduce((sum, { canvas }) => sum + canvas.width * canvas.height * 4, 0)
  }

  /** Names the pages to have ready, most urgent first; the first `inSight` of them are being looked at. */
  want(pages: WantedPage[], inSight: number) {
    this.wanted = pages
    this.inSight = inSight
    this.letGo()
    void this.work()
  }

  /** Paper moves, or lies still again. */
  setStill(isStill: boolean) {
    this.isStill = isStill
    if (isStill) void this.work()
  }

  /** Pages keep what they show until they are drawn with the new look. */
  change(look: Partial<PageLook>) {
    const isNew = Object.entries(look).some(([key, value]) => this.look[key as keyof PageLook] !== value)
    if (isNew) this.renew(look)
  }

  /** Draws all pages anew, after something that their decorations show has changed. */
  renew(look: Partial<PageLook> = {}) {
    this.look = { ...this.look, ...look }
    clearTimeout(this.restTimer)
    this.restTimer = window.setTimeout(() => void this.work(), REST)
  }

  decorate(decoration: PageDecoration) {
    this.change({ decorations: [...this.look.decorations, decoration] })
  }

  private async work() {
    if (this.isWorking) return
    this.isWorking = true
    for (let next = this.next(); next; next = this.next()) {
      await this.prepare(next)
      // Lets the browser show the page and take input before the next one.
      await new Promise((resolve) => setTimeout(resolve, 0))
    }
    this.isWorking = false
  }

  private next(): PageSurface | undefined {
    const surfaces = this.wanted.map(({ page, side }) => this.get(page, side))
    const missing = surfaces.filter((surface) => !this.isReady(surface))
    // Files travel while paper moves. Those of other pages wait until the pages in sight are there.
    const isSightReady = surfaces.slice(0, this.inSight).every((surface) => this.isReady(surface))
    for (const surface of missing) {
      if (isSightReady || surfaces.indexOf(surface) < this.inSight) this.fetch(surface)
    }
    return this.isStill ? missing[0] : missing.find(({ quality }) => quality === 'blank')
  }

  private isReady({ quality, look }: PageSurface) {
    return quality === 'sharp' && look === this.look
  }

  private fetch(surface: PageSurface): Promise<LoadedPicture> {
    const known = this.files.get(surface)
    if (known) return known
    const file = this.pageFiles.picture(surface.page).then(loadPicture)
    // Whoever draws the page hears of a failure.
    file.catch(() => {})
    this.files.set(surface, file)
    return file
  }

  private async prepare(surface: PageSurface) {
    const isInSight = this.wanted.slice(0, this.inSight).some(({ page }) => page === surface.page)
    // A thumbnail is there at once and costs next to nothing: enough for paper in motion, and until the page has come.
    const rough =
      surface.quality === 'blank' && (isInSight || !this.isStill) ? this.draw(surface, 'rough') : null
    await (this.isStill ? this.draw(surface, 'sharp') : rough)
  }

  private async draw(surface: PageSurface, quality: Quality) {
    const { page, side } = surface
    let picture: DecodedPicture | null = null
    try {
      const file = await (quality === 'sharp'
        ? this.fetch(surface)
        : this.pageFiles.thumbnail(page).then(loadPicture))
      // Paper has begun to move while the file was under way.
      if (quality === 'sharp' && !this.isStill) return
      picture = await file()
    } catch (error) {
      console.error(`Page ${page} can't be shown.`, error)
    }
    const { look } = this
    const isBetter = quality === 'sharp' || surface.quality === 'blank'
    if (isBetter && this.surfaces.get(page + side) === surface) {
      if (picture) surface.paint(picture, quality, look)
      // What failed keeps its blank paper; asking again and again would help nobody.
      else Object.assign(surface, { quality, look })
      this.painted.emit(surface)
    }
    picture?.close()
    if (quality === 'sharp') this.files.delete(surface)
  }

  private letGo() {
    const wanted = new Set(this.wanted.map(({ page, side }) => page + side))
    const unwanted = [...this.surfaces.keys()].filter((name) => !wanted.has(name))
    for (const name of unwanted.slice(0, Math.max(0, unwanted.length - SPARE))) {
      const surface = this.surfaces.get(name)!
      surface.free()
      this.files.delete(surface)
      this.surfaces.delete(name)
    }
  }
}
