import type { DecodedPicture } from './decode.ts'

export interface PageSize {
  width: number
  height: number
  /** Device pixels to a CSS pixel. */
  density: number
}

export type Side = 'left' | 'right'

/** Draws something of its own onto every page, in CSS pixels of the page. */
export type PageDecoration = (
  context: CanvasRenderingContext2D,
  page: number,
  size: PageSize,
  side: Side
) => void

const QUALITIES = ['blank', 'rough', 'sharp'] as const
export type Quality = (typeof QUALITIES)[number]

/** A page ready to be shown at its present size: lying in the book and turning, it is the same picture. */
export class PageSurface {
  readonly canvas = document.createElement('canvas')
  quality: Quality = 'blank'
  private readonly context = this.canvas.getContext('2d')!
  private pattern: CanvasPattern | null = null

  constructor(
    readonly page: number,
    readonly side: Side,
    readonly size: PageSize
  ) {
    this.canvas.width = Math.round(size.width * size.density)
    this.canvas.height = Math.round(size.height * size.density)
    this.canvas.setAttribute('aria-hidden', 'true')
  }

  isAsGoodAs(quality: Quality) {
    return QUALITIES.indexOf(this.quality) >= QUALITIES.indexOf(quality)
  }

  paint(
    picture: DecodedPicture | null,
    quality: Quality,
    paper: string,
    stretch: boolean,
    decorations: PageDecoration[]
  ) {
    const { context, size } = this
    context.setTransform(size.density, 0, 0, size.density, 0, 0)
    context.fillStyle = paper
    context.fillRect(0, 0, size.width, size.height)
    if (picture) {
      context.imageSmoothingQuality = 'high'
      const place = fit(picture, size, stretch)
      context.drawImage(picture.source, place.x, place.y, place.width, place.height)
    }
    for (const decorate of decorations) {
      context.save()
      decorate(context, this.page, size, this.side)
      context.restore()
    }
    this.quality = quality
    this.pattern = null
  }

  /** For drawing the page in the air; stays valid until the page is painted anew. */
  get picture(): CanvasPattern {
    this.pattern ??= this.context.createPattern(this.canvas, 'no-repeat')!
    return this.pattern
  }

  /** Gives the memory back without waiting for the browser to notice. */
  free() {
    this.canvas.remove()
    this.canvas.width = this.canvas.height = 0
    this.pattern = null
  }
}

/** Pages of other proportions than the book's keep theirs, unless the book stretches them. */
export function fit(picture: { width: number; height: number }, size: PageSize, stretch: boolean) {
  const scale = Math.min(size.width / picture.width, size.height / picture.height)
  const width = picture.width * scale
  const height = picture.height * scale
  // A difference of a pixel or two comes from rounding and would leave a hairline of paper.
  if (stretch || (size.width - width < 3 && size.height - height < 3)) return { x: 0, y: 0, ...size }
  return { x: (size.width - width) / 2, y: (size.height - height) / 2, width, height }
}
