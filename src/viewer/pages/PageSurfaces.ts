import { Signal } from '../Signal.ts'
import { decodePicture, type DecodedPicture } from './decode.ts'
import type { PageFiles } from './PageFiles.ts'
import { PageSurface, type PageDecoration, type PageSize, type Quality, type Side } from './PageSurface.ts'

export interface WantedPage {
  page: number
  side: Side
}

/** How many pages stay ready beside those that are wanted. */
const SPARE = 4

/**
 * Keeps the pages around the reader ready to be shown. The rule: pages in sight first, then the ones after them, then
 * the ones before; one at a time, and none while paper moves, since decoding a large page can hold a frame up.
 */
export class PageSurfaces {
  /** A page got its picture, or a better one. */
  readonly painted = new Signal<PageSurface>()
  paper = '#ffffff'
  stretch = false
  private readonly decorations: PageDecoration[] = []
  private readonly surfaces = new Map<string, PageSurface>()
  private wanted: WantedPage[] = []
  private inSight = 0
  private working = false
  private still = true

  private size: PageSize = { width: 1, height: 1, density: 1 }

  constructor(private readonly files: PageFiles) {}

  get(page: number, side: Side): PageSurface {
    const name = page + side
    let surface = this.surfaces.get(name)
    if (!surface) {
      surface = new PageSurface(page, side, this.size)
      this.paint(surface, null, 'blank')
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
  setStill(still: boolean) {
    this.still = still
    if (still) void this.work()
  }

  resize(size: PageSize) {
    if (
      size.width === this.size.width &&
      size.height === this.size.height &&
      size.density === this.size.density
    )
      return
    this.size = size
    this.clear()
  }

  decorate(decoration: PageDecoration) {
    this.decorations.push(decoration)
    this.clear()
  }

  /** Everything is painted anew, after a setting that shows on every page. */
  clear() {
    for (const surface of this.surfaces.values()) surface.free()
    this.surfaces.clear()
  }

  paint(surface: PageSurface, picture: DecodedPicture | null, quality: Quality) {
    surface.paint(picture, quality, this.paper, this.stretch, this.decorations)
  }

  private async work() {
    if (this.working) return
    this.working = true
    for (let next = this.next(); next; next = this.next()) {
      await this.prepare(next)
      // Lets the browser show the page and take input before the next one.
      await new Promise((resolve) => setTimeout(resolve, 0))
    }
    this.working = false
  }

  private next(): PageSurface | undefined {
    const enough = this.still ? 'sharp' : 'rough'
    const missing = this.wanted.findIndex(({ page, side }) => !this.get(page, side).isAsGoodAs(enough))
    if (missing < 0) return undefined
    const { page, side } = this.wanted[missing]
    return this.get(page, side)
  }

  private async prepare(surface: PageSurface) {
    const inSight = this.wanted.slice(0, this.inSight).some(({ page }) => page === surface.page)
    // A thumbnail is there at once and costs next to nothing: enough for paper in motion, and until the page has come.
    const rough = surface.quality === 'blank' && (inSight || !this.still) ? this.load(surface, 'rough') : null
    await (this.still ? this.load(surface, 'sharp') : rough)
  }

  private async load(surface: PageSurface, quality: Quality) {
    const { page } = surface
    let picture: DecodedPicture | null = null
    try {
      picture = await decodePicture(
        await (quality === 'sharp' ? this.files.picture(page) : this.files.thumbnail(page))
      )
    } catch (error) {
      console.error(`Page ${page} can't be shown.`, error)
    }
    const isKept = this.surfaces.get(page + surface.side) === surface
    if (isKept && !surface.isAsGoodAs(quality)) {
      if (picture) this.paint(surface, picture, quality)
      // What failed stays as it is; asking again and again would help nobody.
      else surface.quality = quality
      this.painted.emit(surface)
    }
    picture?.close()
  }

  private letGo() {
    const wanted = new Set(this.wanted.map(({ page, side }) => page + side))
    const unwanted = [...this.surfaces.keys()].filter((name) => !wanted.has(name))
    for (const name of unwanted.slice(0, Math.max(0, unwanted.length - SPARE))) {
      this.surfaces.get(name)!.free()
      this.surfaces.delete(name)
    }
  }
}
