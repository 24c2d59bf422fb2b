export interface Size {
  width: number
  height: number
  /** The larger of the free places above and beside the open book. */
  gap: { x: number; y: number; width: number; height: number }
  /** The author's own picture lies behind the scene. */
  isOverPicture?: boolean
}

/** Draws a scene as it is after some seconds. Nothing is kept between frames: every place follows from the time. */
export type Painter = (context: CanvasRenderingContext2D, time: number, size: Size) => void

/** What sets one snowflake apart from the next: numbers from 0 to 1. */
export interface Nature {
  x: number
  y: number
  size: number
  speed: number
  phase: number
}

const { random, PI, sin, floor } = Math
export const TURN = 2 * PI

export const many = (count: number): Nature[] =>
  Array.from({ length: count }, () => ({
    x: random(),
    y: random(),
    size: random(),
    speed: random(),
    phase: random()
  }))

/** The part of a number after its point, also for numbers below 0. */
export const loop = (value: number) => value - floor(value)

/** Swings from 0 to 1 and back, once in `period` seconds. */
export const swing = (time: number, period: number, phase = 0) =>
  0.5 + 0.5 * sin((time / period + phase) * TURN)

/** Draws something small once, to be stamped many times. */
export function sprite(size: number, draw: (context: CanvasRenderingContext2D) => void): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = size
  const context = canvas.getContext('2d')!
  context.translate(size / 2, size / 2)
  context.scale(size / 2, size / 2)
  draw(context)
  return canvas
}

/** Light that fades from the middle outwards. */
export const glow = (colour: string, core = 0) =>
  sprite(128, (context) => {
    const light = context.createRadialGradient(0, 0, 0, 0, 0, 1)
    light.addColorStop(core, `rgba(${colour}, 1)`)
    light.addColorStop(core + (1 - core) * 0.35, `rgba(${colour}, .35)`)
    light.addColorStop(1, `rgba(${colour}, 0)`)
    context.fillStyle = light
    context.fillRect(-1, -1, 2, 2)
  })

/** Stamps a sprite about a point; `flat` squeezes it as when a leaf shows its edge. */
export function stamp(
  context: CanvasRenderingContext2D,
  picture: HTMLCanvasElement,
  x: number,
  y: number,
  size: number,
  { angle = 0, flat = 1, alpha = 1 } = {}
) {
  context.save()
  context.globalAlpha *= alpha
  context.translate(x, y)
  if (angle) context.rotate(angle)
  context.scale(flat, 1)
  context.drawImage(picture, -size / 2, -size / 2, size, size)
  context.restore()
}

/** How much of a veil lies on a picture: enough for its mood, too little to hide the picture. */
const ON_PICTURES = 0.28

/** Lays a colour over the author's background, from top to bottom. */
export function veil(
  context: CanvasRenderingContext2D,
  { width, height, isOverPicture }: Size,
  top: string,
  bottom: string
) {
  const colours = context.createLinearGradient(0, 0, 0, height)
  colours.addColorStop(0, top)
  colours.addColorStop(1, bottom)
  context.save()
  if (isOverPicture) context.globalAlpha *= ON_PICTURES
  context.fillStyle = colours
  context.fillRect(0, 0, width, height)
  context.restore()
}
