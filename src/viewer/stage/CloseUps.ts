import { decodePicture } from '../pages/decode.ts'
import type { PageFiles } from '../pages/PageFiles.ts'
import { PageSurface, type Side } from '../pages/PageSurface.ts'
import type { PageSurfaces } from '../pages/PageSurfaces.ts'
import type { PageSlot } from './PageSlot.ts'
import type { Zoom } from './Zoom.ts'

/** Phones refuse larger canvases. */
const MOST_PIXELS = 16_000_000

/** While the book is enlarged, the pages in sight are drawn once more with all the detail their pictures have. */
export class CloseUps {
  private shown: PageSurface[] = []
  private round = 0

  constructor(
    private readonly zoom: Zoom,
    private readonly files: PageFiles,
    private readonly surfaces: PageSurfaces,
    private readonly slots: Record<Side, PageSlot>
  ) {
    zoom.rested.on(() => void this.renew())
  }

  clear() {
    this.round++
    for (const closeUp of this.shown) closeUp.free()
    this.shown = []
  }

  async renew() {
    const wanted = this.zoom.scale
    if (!this.zoom.isActive) return this.clear()
    const round = ++this.round
    for (const slot of Object.values(this.slots)) {
      const { surface } = slot
      if (!surface) continue
      const present = this.shown.find(({ page }) => page === surface.page)
      const isSharp = present && present.canvas.width >= surface.canvas.width * wanted * 0.99
      if (isSharp) continue
      const closeUp = await this.draw(surface, wanted)
      if (round !== this.round) return closeUp?.free()
      if (!closeUp) continue
      closeUp.canvas.classList.add('fx-close-up')
      surface.canvas.after(closeUp.canvas)
      present?.free()
      this.shown = [...this.shown.filter((shown) => shown !== present), closeUp]
    }
  }

  private async draw({ page, side }: PageSurface, scale: number): Promise<PageSurface | null> {
    try {
      const picture = await decodePicture(await this.files.picture(page))
      const { look } = this.surfaces
      const density = Math.min(
        look.density * scale,
        Math.max(look.density, (picture.width / look.width) * 1.2),
        Math.sqrt(MOST_PIXELS / look.width / look.height)
      )
      const closeUp = new PageSurface(page, side)
      closeUp.paint(picture, 'sharp', { ...look, density })
      picture.close()
      return closeUp
    } catch {
      // The page stays as it is, only less sharp.
      return null
    }
  }
}
