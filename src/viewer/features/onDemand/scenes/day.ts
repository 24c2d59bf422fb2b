import {
  glow,
  loop,
  many,
  sprite,
  stamp,
  swing,
  TURN,
  veil,
  type Nature,
  type Painter,
  type Size
} from './Painter.ts'

const SKY = ['rgba(92, 158, 222, .75)', 'rgba(190, 220, 244, .6)'] as const

/** Heaps of light balls on a flat base, shaded below; no two are alike. */
const cloud = () => {
  const balls = many(22)
  const light = glow('255,255,255', 0.55)
  const shade = glow('196,212,232', 0.5)
  return sprite(360, (context) => {
    const heap = (picture: HTMLCanvasElement, drop: number) => {
      for (const { x, y, size } of balls) {
        const out = (x - 0.5) * 1.4
        const high = 1 - Math.abs(out) * 1.15
        const side = (0.26 + size * 0.3) * (0.6 + high * 0.6)
        stamp(context, picture, out, 0.18 + drop - side * 0.42 - y * 0.34 * high, side * 1.3, { alpha: 0.85 })
      }
    }
    heap(shade, 0.05)
    heap(light, 0)
  })
}

function cloudSky(count: number) {
  const pictures = [cloud(), cloud(), cloud()]
  const clouds = many(count).map((nature, place): Nature => ({
    ...nature,
    x: (place + nature.x * 0.6) / count
  }))
  return (context: CanvasRenderingContext2D, time: number, { width, height }: Size) =>
    clouds.forEach(({ x, y, size, speed }, place) => {
      const side = width * (0.2 + size * 0.22)
      const way = loop(x + time * (0.0022 + speed * 0.003 + size * 0.002))
      stamp(context, pictures[place % 3], (way * 1.5 - 0.25) * width, (0.04 + y * 0.62) * height, side, {
        alpha: 0.6 + size * 0.35
      })
    })
}

export function clouds(): Painter {
  const sky = cloudSky(9)
  return (context, time, size) => {
    veil(context, size, ...SKY)
    sky(context, time, size)
  }
}

/** A ray that begins in the middle of its left edge, widens to the right and has no hard sides. */
const ray = () => {
  const side = 128
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = side
  const context = canvas.getContext('2d')!
  const light = context.createImageData(side, side)
  for (let i = 0; i < side * side; i++) {
    const out = (i % side) / side
    const off = Math.abs(Math.floor(i / side) / side - 0.5) / (0.04 + out * 0.46)
    const alpha = Math.max(0, 1 - off * off) ** 2 * (1 - out) ** 1.4
    light.data.set([255, 226, 150, 255 * alpha], i * 4)
  }
  context.putImageData(light, 0, 0)
  return canvas
}

/** Rays that turn slowly about a sun at a place of the stage. Soft as they are, a small drawing of them is enough. */
const rays = (strength: number, at: { x: number; y: number }) => {
  const picture = ray()
  const small = document.createElement('canvas')
  const light = small.getContext('2d')!
  return (context: CanvasRenderingContext2D, time: number, { width, height }: Size) => {
    small.width = 240
    small.height = (240 * height) / width
    const reach = Math.hypot(small.width, small.height)
    light.globalCompositeOperation = 'lighter'
    light.translate(at.x * small.width, at.y * small.height)
    light.rotate(time * 0.012)
    for (let place = 0; place < 14; place++) {
      const half = reach * (0.1 + 0.1 * swing(time, 7 + (place % 5) * 2, place * 0.37))
      light.globalAlpha = strength * (0.55 + 0.45 * swing(time, 5 + (place % 4) * 3, place * 0.61))
      light.rotate(TURN / 14)
      light.drawImage(picture, 0, -half, reach, 2 * half)
    }
    context.drawImage(small, 0, 0, width, height)
  }
}

export function sunshine(): Painter {
  const light = glow('255,240,190', 0.04)
  const shine = rays(0.6, { x: 0.08, y: -0.06 })
  const dust = many(34)
  return (context, time, size) => {
    const { width, height } = size
    veil(context, size, 'rgba(255, 196, 96, .34)', 'rgba(255, 214, 150, .06)')
    shine(context, time, size)
    stamp(context, light, width * 0.08, -height * 0.06, height * 1.1, { alpha: 0.9 })
    for (const { x, y, size: large, speed, phase } of dust) {
      const top = loop(y - time * 0.006 * (0.5 + speed))
      const left = loop(x + 0.02 * Math.sin(time * 0.2 + phase * TURN))
      stamp(context, light, left * width, top * height, 3 + large * 9, {
        alpha: 0.55 * swing(time, 4 + speed * 5, phase)
      })
    }
  }
}

export function sunAndClouds(): Painter {
  const sky = cloudSky(7)
  const light = glow('255,236,160', 0.28)
  const shine = rays(0.4, { x: 0.86, y: 0.14 })
  return (context, time, size) => {
    veil(context, size, ...SKY)
    const side = Math.min(size.width, size.height) * 0.62
    shine(context, time, size)
    stamp(context, light, size.width * 0.86, size.height * 0.14, side)
    sky(context, time, size)
  }
}

const balloon = (colours: [string, string]) =>
  sprite(256, (context) => {
    // The envelope in gores of two colours, narrower towards the edge.
    const gores = 7
    for (let gore = 0; gore < gores; gore++) {
      const [from, to] = [gore, gore + 1].map((edge) => -Math.cos((edge / gores) * Math.PI) * 0.62)
      context.fillStyle = colours[gore % 2]
      context.beginPath()
      context.moveTo(0, -0.95)
      context.bezierCurveTo(from * 1.34, -0.95, from * 1.34, -0.2, from * 0.28, 0.38)
      context.lineTo(to * 0.28, 0.38)
      context.bezierCurveTo(to * 1.34, -0.2, to * 1.34, -0.95, 0, -0.95)
      context.fill()
    }
    const shade = context.createLinearGradient(-0.62, 0, 0.62, 0)
    shade.addColorStop(0, 'rgba(255, 255, 255, .28)')
    shade.addColorStop(0.45, 'rgba(255, 255, 255, 0)')
    shade.addColorStop(1, 'rgba(30, 20, 60, .3)')
    context.globalCompositeOperation = 'source-atop'
    context.fillStyle = shade
    context.fillRect(-1, -1, 2, 2)
    context.globalCompositeOperation = 'source-over'
    context.strokeStyle = 'rgba(80, 56, 36, .8)'
    context.lineWidth = 0.012
    context.beginPath()
    for (const side of [-1, 1]) {
      context.moveTo(side * 0.17, 0.38)
      context.lineTo(side * 0.1, 0.68)
    }
    context.stroke()
    context.fillStyle = '#8a5a34'
    context.fillRect(-0.12, 0.67, 0.24, 0.19)
  })

export function balloons(): Painter {
  const sky = cloudSky(5)
  const pictures = [
    balloon(['#e4574c', '#fbf3e4']),
    balloon(['#2f7fc4', '#f7c948']),
    balloon(['#3a9d78', '#f4efe2']),
    balloon(['#8b5fbf', '#f2b8c6'])
  ]
  const all = many(6)
  return (context, time, size) => {
    const { width, height } = size
    veil(context, size, ...SKY)
    sky(context, time, size)
    all.forEach(({ x, y, size: large, speed, phase }, place) => {
      const way = loop((place + x * 0.5) / all.length + time * 0.0035 * (0.7 + speed * 0.6))
      const top = 0.12 + y * 0.6 + 0.03 * Math.sin(time * 0.25 + phase * TURN)
      stamp(context, pictures[place % 4], (way * 1.3 - 0.15) * width, top * height, 80 + large * 110, {
        angle: 0.03 * Math.sin(time * 0.4 + phase * TURN)
      })
    })
  }
}
