import { loop, many, sprite, stamp, swing, TURN, veil, type Painter } from './Painter.ts'

/** Streaks that fall aslant, and the rings where heavy drops come down. */
const rain =
  (count: number, pace: number, length: number, dark: string, hasRings: boolean): (() => Painter) =>
  () => {
    const drops = many(count)
    const rings = many(hasRings ? 26 : 0)
    const slant = 0.12
    return (context, time, size) => {
      const { width, height } = size
      veil(context, size, dark, 'rgba(20, 28, 40, 0)')
      context.lineCap = 'round'
      // Three depths: one stroke each, as hundreds of them would cost too much.
      for (const depth of [0, 1, 2]) {
        context.beginPath()
        context.strokeStyle = `rgba(205, 222, 240, ${0.16 + depth * 0.13})`
        context.lineWidth = 0.8 + depth * 0.5
        for (let i = depth; i < drops.length; i += 3) {
          const { x, y, speed } = drops[i]
          const way = loop(y + time * pace * (0.75 + depth * 0.25 + speed * 0.15)) * 1.3 - 0.15
          const reach = length * (0.6 + depth * 0.4)
          const left = (loop(x - way * slant) * 1.2 - 0.1) * width
          context.moveTo(left, way * height)
          context.lineTo(left - reach * slant * 1.6, way * height + reach)
        }
        context.stroke()
      }
      for (const { x, y, phase } of rings) {
        const age = loop(time * 1.3 + phase)
        context.beginPath()
        context.strokeStyle = `rgba(205, 222, 240, ${0.4 * (1 - age)})`
        context.lineWidth = 1
        context.ellipse(x * width, (0.92 + y * 0.07) * height, 3 + age * 16, 1 + age * 4, 0, 0, TURN)
        context.stroke()
      }
    }
  }

const bubble = () =>
  sprite(160, (context) => {
    const skin = context.createRadialGradient(0, 0, 0.45, 0, 0, 0.95)
    skin.addColorStop(0, 'rgba(255, 255, 255, .02)')
    skin.addColorStop(0.75, 'rgba(210, 232, 255, .16)')
    skin.addColorStop(0.96, 'rgba(235, 245, 255, .6)')
    skin.addColorStop(1, 'rgba(255, 255, 255, 0)')
    context.fillStyle = skin
    context.beginPath()
    context.arc(0, 0, 0.95, 0, TURN)
    context.fill()
    context.fillStyle = 'rgba(255, 255, 255, .75)'
    context.beginPath()
    context.ellipse(-0.42, -0.5, 0.2, 0.1, -0.75, 0, TURN)
    context.fill()
  })

const rising =
  (count: number, pace: number, least: number, more: number): (() => Painter) =>
  () => {
    const bubbles = many(count)
    const picture = bubble()
    return (context, time, { width, height }) => {
      for (const { x, y, size, speed, phase } of bubbles) {
        const way = loop(y + time * pace * (0.6 + speed * 0.8))
        const sway = (swing(time, 3 + speed * 4, phase) - 0.5) * 0.05
        const side = least + size ** 3 * more
        stamp(context, picture, (x + sway) * width, (1.12 - way * 1.25) * height, side, {
          alpha: Math.min(1, (1 - way) * 4) * 0.85
        })
      }
    }
  }

export const lightRain = rain(130, 0.75, 22, 'rgba(30, 40, 56, .16)', false)
export const heavyRain = rain(420, 1.25, 40, 'rgba(18, 24, 36, .42)', true)
export const slowBubbles = rising(26, 0.022, 22, 120)
export const fastBubbles = rising(64, 0.11, 8, 44)
