import { clamp } from '@viewer/turn/geometry.ts'
import { glow, loop, many, sprite, stamp, swing, TURN, veil, type Painter, type Size } from './Painter.ts'

const { sin, cos, hypot } = Math
const SKY = ['rgba(8, 12, 34, .82)', 'rgba(22, 30, 66, .5)'] as const

/** Stars that twinkle, the brightest with a cross of light. */
function starSky(count: number) {
  const stars = many(count)
  const light = glow('255,255,255', 0.12)
  const cross = sprite(64, (context) => {
    for (const turned of [0, 1]) {
      context.save()
      context.rotate((turned * Math.PI) / 2)
      const ray = context.createLinearGradient(-1, 0, 1, 0)
      ray.addColorStop(0, 'rgba(255, 255, 255, 0)')
      ray.addColorStop(0.5, 'rgba(255, 255, 255, .9)')
      ray.addColorStop(1, 'rgba(255, 255, 255, 0)')
      context.fillStyle = ray
      context.fillRect(-1, -0.022, 2, 0.044)
      context.restore()
    }
  })
  return (context: CanvasRenderingContext2D, time: number, { width, height }: Size) => {
    for (const { x, y, size, speed, phase } of stars) {
      const alpha = 0.25 + 0.75 * swing(time, 2.5 + speed * 6, phase)
      stamp(context, light, x * width, y * height, 2.5 + size ** 6 * 9, { alpha })
      if (size > 0.94) stamp(context, cross, x * width, y * height, 34 * alpha, { alpha: alpha * 0.7 })
    }
  }
}

export function twinkle(): Painter {
  const stars = starSky(260)
  return (context, time, size) => {
    veil(context, size, ...SKY)
    stars(context, time, size)
  }
}

export function meteors(): Painter {
  const stars = starSky(150)
  const meteors = many(7)
  return (context, time, size) => {
    const { width, height } = size
    veil(context, size, ...SKY)
    stars(context, time, size)
    for (const { x, y, speed, phase } of meteors) {
      const round = time / (5 + speed * 6) + phase
      const age = loop(round) * 7
      if (age > 1) continue
      // Each time from another place.
      const start = loop(x + Math.floor(round) * 0.37)
      const head = { x: (start * 1.2 + 0.1 - age * 0.35) * width, y: (y * 0.35 - 0.05 + age * 0.4) * height }
      const tail = { x: head.x + 0.12 * width, y: head.y - 0.137 * height }
      const light = context.createLinearGradient(head.x, head.y, tail.x, tail.y)
      const alpha = sin(age * Math.PI)
      light.addColorStop(0, `rgba(255, 255, 255, ${alpha})`)
      light.addColorStop(0.3, `rgba(170, 200, 255, ${alpha * 0.4})`)
      light.addColorStop(1, 'rgba(170, 200, 255, 0)')
      context.strokeStyle = light
      context.lineWidth = 2
      context.lineCap = 'round'
      context.beginPath()
      context.moveTo(head.x, head.y)
      context.lineTo(tail.x, tail.y)
      context.stroke()
    }
  }
}

/** Stars that come towards the reader out of the middle. */
export function spaceTravel(): Painter {
  const stars = many(300)
  return (context, time, size) => {
    const { width, height } = size
    veil(context, size, 'rgba(4, 6, 20, .88)', 'rgba(10, 14, 40, .82)')
    const reach = hypot(width, height) / 2
    context.lineCap = 'round'
    for (const { x, speed, size: large, phase } of stars) {
      const way = loop(phase + time * (0.06 + speed * 0.09))
      const near = way ** 3
      const [from, to] = [0.03 + near, 0.03 + near + 0.002 + near * 0.07]
      const angle = x * TURN
      context.strokeStyle = `rgba(${200 + large * 55}, ${215 + large * 30}, 255, ${Math.min(1, way * 1.6)})`
      context.lineWidth = 0.6 + near * 2.2
      context.beginPath()
      context.moveTo(width / 2 + cos(angle) * from * reach, height / 2 + sin(angle) * from * reach)
      context.lineTo(width / 2 + cos(angle) * to * reach, height / 2 + sin(angle) * to * reach)
      context.stroke()
    }
  }
}

export function spaceShip(): Painter {
  const stars = starSky(170)
  const fire = glow('120,190,255', 0.1)
  const ship = sprite(160, (context) => {
    context.rotate(Math.PI / 2)
    context.fillStyle = '#c9443c'
    for (const side of [-1, 1]) {
      context.beginPath()
      context.moveTo(side * 0.2, 0.05)
      context.quadraticCurveTo(side * 0.52, 0.3, side * 0.46, 0.66)
      context.lineTo(side * 0.2, 0.44)
      context.fill()
    }
    const hull = context.createLinearGradient(-0.3, 0, 0.3, 0)
    hull.addColorStop(0, '#f7f9fc')
    hull.addColorStop(0.55, '#dfe5ee')
    hull.addColorStop(1, '#a5b0c2')
    context.fillStyle = hull
    context.beginPath()
    context.moveTo(0, -0.92)
    context.bezierCurveTo(0.34, -0.5, 0.36, 0.1, 0.2, 0.52)
    context.lineTo(-0.2, 0.52)
    context.bezierCurveTo(-0.36, 0.1, -0.34, -0.5, 0, -0.92)
    context.fill()
    context.fillStyle = '#c9443c'
    context.beginPath()
    context.moveTo(0, -0.92)
    context.quadraticCurveTo(0.13, -0.76, 0.2, -0.56)
    context.quadraticCurveTo(0, -0.48, -0.2, -0.56)
    context.quadraticCurveTo(-0.13, -0.76, 0, -0.92)
    context.fill()
    context.fillStyle = '#7fb4e6'
    context.strokeStyle = '#8792a6'
    context.lineWidth = 0.05
    context.beginPath()
    context.arc(0, -0.24, 0.12, 0, TURN)
    context.fill()
    context.stroke()
  })
  return (context, time, size) => {
    const { width, height } = size
    veil(context, size, ...SKY)
    stars(context, time, size)
    const way = loop(time / 26)
    const round = Math.floor(time / 26)
    const [x, y] = [
      (way * 1.3 - 0.15) * width,
      (0.16 + loop(round * 0.61) * 0.6 + 0.03 * sin(time * 0.7)) * height
    ]
    const angle = 0.06 * cos(time * 0.7)
    for (let i = 0; i < 9; i++) {
      const back = 38 + i * 13
      const flicker = 0.8 + 0.2 * sin(time * 31 + i * 2)
      stamp(context, fire, x - back * cos(angle), y - back * sin(angle), (42 - i * 3.6) * flicker, {
        alpha: 0.85 - i * 0.09
      })
    }
    stamp(context, ship, x, y, 96, { angle })
  }
}

export function fireflies(): Painter {
  const flies = many(44)
  const light = glow('214,255,120', 0.08)
  return (context, time, size) => {
    const { width, height } = size
    veil(context, size, 'rgba(8, 20, 24, .5)', 'rgba(10, 34, 26, .62)')
    for (const { x, y, size: large, speed, phase } of flies) {
      const pace = 0.12 + speed * 0.2
      const [left, top] = [
        x + 0.06 * sin(time * pace + phase * TURN) + 0.03 * sin(time * pace * 2.3),
        0.15 + y * 0.85 + 0.05 * cos(time * pace * 1.3 + phase * 9) + 0.02 * sin(time * pace * 3.1)
      ]
      const alpha = swing(time, 2.5 + speed * 4, phase) ** 2
      stamp(context, light, left * width, top * height, 14 + large * 26, { alpha })
    }
  }
}

export function moon(): Painter {
  const stars = starSky(130)
  const halo = glow('220,228,255', 0.2)
  const disc = sprite(256, (context) => {
    const surface = context.createRadialGradient(-0.25, -0.25, 0.1, 0, 0, 0.98)
    surface.addColorStop(0, '#fffdf2')
    surface.addColorStop(0.7, '#f3edd6')
    surface.addColorStop(1, '#d8cfb2')
    context.fillStyle = surface
    context.beginPath()
    context.arc(0, 0, 0.96, 0, TURN)
    context.fill()
    context.fillStyle = 'rgba(170, 158, 125, .26)'
    for (const [x, y, size] of [
      [-0.35, -0.2, 0.24],
      [0.28, -0.42, 0.14],
      [0.36, 0.22, 0.28],
      [-0.2, 0.48, 0.17],
      [-0.62, 0.25, 0.1]
    ]) {
      context.beginPath()
      context.arc(x, y, size, 0, TURN)
      context.fill()
    }
  })
  return (context, time, size) => {
    const { gap } = size
    const side = Math.min(size.width / 5, size.height / 5, gap.width * 0.4, gap.height * 0.4)
    const reach = side * 1.25
    const x = clamp(gap.x + gap.width * 0.8, gap.x + reach, gap.x + gap.width - reach)
    const y = clamp(gap.y + gap.height * 0.2, gap.y + reach, gap.y + gap.height - reach)
    veil(context, size, ...SKY)
    stars(context, time, size)
    stamp(context, halo, x, y, side * (3.4 + 0.3 * swing(time, 9)), { alpha: 0.45 })
    stamp(context, disc, x, y, side)
  }
}
