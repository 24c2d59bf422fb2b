import { bell, lit, mix, ramp, smooth } from '../kit/colour.ts'
import {
  blurred,
  bokeh,
  box,
  edge,
  faded,
  glow,
  hill,
  mirrored,
  mist,
  pick,
  placed,
  random,
  repeat,
  scatter,
  shape,
  shining,
  stroke,
  trace,
  wood
} from '../kit/markup.ts'
import { fractal, heaps, relief } from '../kit/noise.ts'
import { HEIGHT, outwards, shade, WIDTH, type Picture } from '../kit/picture.ts'
import { air, halo, overcast, starlight } from '../kit/sky.ts'

/** A fair-weather cloud that stands on a place. */
const cumulus = (atX: number, atY: number, reach: number, seed: number) =>
  shade((x, y, below) => {
    const [u, v] = [(x - atX) / reach, (y - atY) / reach]
    const out = Math.hypot(u, v * (v > 0 ? 5 : 1.9))
    if (out > 1.5) return below
    const billows = (u: number, v: number, layers: number) =>
      fractal(u * 2.6 + seed * 9, v * 3, layers, 0.52, heaps)
    const body = 0.85 - out + 0.24 * billows(u, v, 6) + 0.12 * fractal(u * 7, v * 9, 4, 0.6)
    const light = relief((u, v) => billows(-u, v, 3), -u, v, 0.07)
    const colour = ramp(['#ffffff', '#f1f6fd', '#cadcf2', '#a9c5e8'], 0.5 + v * 1.3 - light * 0.035)
    return mix(below, colour, smooth(0, v > 0 ? 0.5 : 0.12 + 0.38 * smooth(-0.2, 0, v), body))
  })

export const Sky: Picture = () => [
  air(['#1f74d4', '#3f95e6', '#7bbcf2', '#c6e4fa']),
  overcast({ horizon: 1250, cover: -0.12, light: '#ffffff', shadow: '#e4effb', seed: 12 }),
  cumulus(130, 400, 330, 1),
  cumulus(1690, 250, 250, 2),
  cumulus(1620, 800, 400, 3),
  cumulus(260, 1010, 430, 4),
  cumulus(1000, 1130, 300, 5),
  halo(1750, -60, 380, '#ffffff', 0.55)
]

/** Above the clouds, early in the morning. */
export const Clouds: Picture = () => [
  air(['#8fa3d4', '#cdbfdf', '#ffdfd0'], 520),
  halo(240, 330, 330, '#fff0d8', 0.7),
  ...Array.from({ length: 7 }, (_, row) => {
    const size = 90 + row * 30
    const billows = (x: number, y: number, layers: number) =>
      fractal(x / size + row * 7.7, y / (size * 0.8), layers, 0.45, heaps)
    return shade((x, y, below) => {
      const base =
        y -
        470 -
        row * 112 +
        (70 + row * 22) * smooth(200, 950, Math.abs(x - 900)) +
        90 * fractal(x / 520, row * 3.3, 2)
      if (base < -size) return below
      const depth = base + size * 0.5 * billows(x, y, 5)
      const light = size * relief((x, y) => billows(x, y, 3), x - 8, y - 8, size * 0.16)
      const colour = ramp(
        ['#fff6ee', '#fbdfdc', '#d9c3dc', '#a9a6d2', '#8f96c6'],
        0.12 + depth / (size * 2.3) - light * 0.09
      )
      return mix(below, mix(colour, '#f3dbdc', 0.55 - row * 0.11), smooth(-3, 9 + row, depth))
    })
  })
]

export const StarrySky: Picture = () => {
  const fromMilkyWay = (x: number, y: number) => (y - 900 + x * 0.47) * 0.9
  const ridge = edge({ seed: 8, y: 1190, rise: 130, scale: 600 })
  return [
    shade((x, y) => {
      const night = ramp(['#080a24', '#141540', '#27205a', '#55356e'], y / HEIGHT)
      const across = fromMilkyWay(x, y) + 70 * fractal(x / 300, y / 300, 4)
      const gas = 0.6 + 0.75 * fractal(x / 190, y / 190, 7, 0.62)
      const dust = bell(across - 10, 75) * smooth(-0.3, 0.35, fractal(x / 130 + 5, y / 110, 7, 0.62))
      const wide = lit(
        night,
        mix('#4f5fd0', '#b055b8', 0.5 + fractal(x / 600 + 3, y / 600, 2)),
        0.55 * gas * bell(across, 330)
      )
      return mix(lit(wide, '#ffdcc8', 0.62 * gas * bell(across, 125)), '#1b153d', dust * 0.72)
    }),
    starlight(3, 7000, (x, y) => 0.3 + bell(fromMilkyWay(x, y), 260)),
    hill(ridge, '#07081a') +
      wood(ridge, { seed: 3, count: 150, size: 120, fill: '#07081a', where: (x) => Math.abs(x - 900) / 800 })
  ]
}

export const Night: Picture = () => {
  const next = random(12)
  const houses = (ground: number, size: number, colour: string, windows: number) =>
    repeat(Math.ceil(WIDTH / (size * 0.92)) + 1, (i) => {
      const x = i * size * 0.92 - 20
      const top = ground - size * (0.5 + next() * 0.9) - smooth(300, 900, Math.abs(x - 880)) * size * 1.5
      const roof = size * (next() < 0.1 ? 1.5 : 0.4 + next() * 0.25)
      const panes = repeat(12, (pane) => {
        const [px, py] = [
          x + size * (0.16 + (pane % 3) * 0.27),
          top + size * (0.16 + Math.floor(pane / 3) * 0.4)
        ]
        return next() < windows
          ? glow(px + size * 0.07, py + size * 0.1, size * 0.36, '#ffb650', 0.3) +
              box(px, py, size * 0.13, size * 0.2, pick(['#ffd27a', '#f7b259'], next()), 1.5)
          : ''
      })
      return (
        shape(
          `M${x} ${HEIGHT}V${top}h-4l${size / 2 + 4} ${-roof}l${size / 2 + 4} ${roof}h-4V${HEIGHT}Z`,
          colour
        ) +
        box(x + size * 0.7, top - size * 0.5, size * 0.12, size * 0.5, colour) +
        panes
      )
    })
  return [
    air(['#071630', '#0e2c52', '#1d5074', '#3d7a8e'], 950),
    starlight(9, 1300, (_x, y) => 1 - y / 800),
    halo(1520, 170, 210, '#a9cdf0', 0.6),
    shade((x, y, below) =>
      mix(
        below,
        mix('#fdf8e2', '#c9cdc8', smooth(-0.15, 0.5, fractal(x / 42, y / 42, 5))),
        smooth(71, 69, Math.hypot(x - 1520, y - 170))
      )
    ),
    overcast({ horizon: 900, cover: -0.1, light: '#5d86ab', shadow: '#14304f', seed: 5 }),
    hill(edge({ seed: 2, y: 900, rise: 240, scale: 600 }), '#1c486a') +
      houses(930, 46, '#1a4166', 0.12) +
      mist(800, 300, '#35708c', 0.35) +
      houses(1060, 68, '#133055', 0.2) +
      houses(1230, 100, '#0a1b38', 0.24)
  ]
}

export const Snow: Picture = () => {
  const next = random(21)
  const crystal = () => {
    const twigs = repeat(5, (i) => {
      const [at, length] = [24 + i * 15, (12 + next() * 22) * Math.sin(((i + 1) / 6.4) * Math.PI)]
      return `M0 ${-at}l${length * 0.87} ${-length * 0.5}M${length * 0.5} ${-at - length * 0.29}v${-length * 0.3}`
    })
    const arm = mirrored(
      stroke(`M0 0V-100${twigs}M0 -18L8 -14`, '#ffffff', 2.8) + shape('M0 -106L4 -97L0 -90Z', '#ffffff')
    )
    return repeat(6, (i) => placed(0, 0, i * 60, 1, arm))
  }
  const crystals = (gap: number, size: number) =>
    scatter(next, gap, (x, y) => smooth(0.35, 0.65, outwards(x, y)))
      .map(([x, y]) =>
        faded(0.55 + next() * 0.4, placed(x, y, next() * 60, size * (0.4 + next() * 0.7), crystal()))
      )
      .join('')
  return [
    shade((x, y) =>
      ramp(
        ['#47719f', '#6f9bc4', '#a5c6e0', '#dcebf6'],
        (y / HEIGHT) * 0.9 + 0.14 * fractal(x / 500, y / 400, 3)
      )
    ),
    faded(0.5, blurred(7, crystals(330, 1.3))),
    repeat(90, () =>
      bokeh(next() * WIDTH, next() * HEIGHT, 8 + next() ** 3 * 34, '#ffffff', 0.08 + next() * 0.16)
    ),
    repeat(520, () => glow(next() * WIDTH, next() * HEIGHT, 2.5 + next() ** 4 * 8, '#ffffff', 1)),
    crystals(170, 0.95)
  ]
}

/** Strings of lamps on a summer evening. */
export const Light: Picture = () => {
  const next = random(4)
  const string = (from: number, to: number, sag: number, count: number, size: number) => {
    const wire = (t: number): [number, number] => [
      t * 1900 - 50,
      from + (to - from) * t + sag * 4 * t * (1 - t)
    ]
    const lamp =
      glow(0, 44, 130, '#ffa53c', 0.4) +
      box(-6, 0, 12, 20, '#1a100c', 3) +
      shape('M-6 19C-7 30 -18 34 -18 47A18 18 0 0 0 18 47C18 34 7 30 6 19Z', '#ffc878', 0.75) +
      glow(0, 45, 25, '#fffbe8', 1) +
      stroke('M-3 26L-5 46Q0 52 5 46L3 26', '#ffffff', 1.6)
    return (
      stroke(trace(wire), '#170d0a', 3 * size) +
      repeat(count, (i) => placed(...wire((i + 0.7) / (count + 0.4)), next() * 14 - 7, size, lamp))
    )
  }
  return [
    shade((x, y) =>
      ramp(
        ['#1f1216', '#3a1e1c', '#6b3820', '#a3602a'],
        0.1 + (y / HEIGHT) ** 2 * 0.7 + 0.2 * fractal(x / 600, y / 500, 2)
      )
    ),
    repeat(260, () => {
      const [x, y] = [next() * WIDTH, HEIGHT - next() ** 1.7 * 1000]
      return next() < outwards(x, y) * 1.3
        ? bokeh(
            x,
            y,
            14 + next() ** 2 * 62,
            pick(['#ffb347', '#ffd98e', '#f08a48', '#ffe9c0'], next()),
            0.06 + next() ** 2 * 0.34
          )
        : ''
    }),
    blurred(4, string(330, 60, 170, 15, 0.65)),
    shining(2, string(-10, 150, 90, 10, 1.05))
  ]
}

export const WaterDrop: Picture = () => {
  const next = random(17)
  const drops: [number, number, number][] = []
  for (let tries = 0; tries < 1500; tries++) {
    const [x, y] = [next() * WIDTH, next() * HEIGHT]
    const r = 4 + 72 * Math.exp(-tries / 130) * next() + next() * 7
    const isFree = drops.every(([dx, dy, dr]) => Math.hypot(dx - x, dy - y) > (dr + r) * 1.25 + 8)
    if (isFree && next() < smooth(0.15, 0.7, outwards(x, y))) drops.push([x, y, r])
  }
  const distanceTo = (x: number, y: number, [dx, dy, r]: number[]) => Math.hypot(x - dx, y - dy) - r * 1.45
  // Only the drops near a place matter to it.
  const nearby = Array.from({ length: 18 * 12 }, (_, cell) =>
    drops.filter((drop) => distanceTo((cell % 18) * 100 + 50, Math.floor(cell / 18) * 100 + 50, drop) < 72)
  )
  return [
    shade((x, y) => {
      let colour = ramp(
        ['#b3e6e6', '#6cc6d3', '#379fbe', '#2380a8'],
        (x * 0.4 + y) / 1900 + 0.14 * fractal(x / 600, y / 600, 2)
      )
      for (const [dx, dy, r] of nearby[Math.floor(y / 100) * 18 + Math.floor(x / 100)]) {
        const bulge = 1 + 0.09 * fractal((x - dx) / r / 2 + dx, (y - dy) / r / 2, 1)
        const [u, v] = [((x - dx) / r) * bulge, ((y - dy) / r) * bulge]
        const out = Math.hypot(u, v)
        const towardsLight = -(u * 0.6 + v * 0.8)
        const ground = mix(colour, '#0d5578', 0.42 * smooth(1.2, 0.8, Math.hypot(u - 0.12, v - 0.17)))
        let drop = mix(colour, '#0b4f74', smooth(-0.25, 1, towardsLight) * 0.55 + smooth(0.78, 1, out) * 0.3)
        drop = lit(drop, '#e6ffff', 0.75 * smooth(0, -0.85, towardsLight) * smooth(1, 0.8, out))
        drop = mix(
          drop,
          '#ffffff',
          0.95 * smooth(0.19, 0.1, Math.hypot((towardsLight - 0.56) * 1.5, u * 0.8 - v * 0.6))
        )
        colour = mix(ground, drop, smooth(0.7, -0.7, (out - 1) * r))
      }
      return colour
    })
  ]
}

export const WarmSunshine: Picture = () => {
  const next = random(15)
  const twig = (length: number) =>
    stroke(`M0 0H${length}`, '#000000', 4) +
    repeat(length / 46, (i) =>
      placed(
        40 + i * 46,
        0,
        (i % 2 ? 42 : -42) + next() * 24 - 12,
        0.8 + next() * 0.5,
        shape('M0 0Q45 -32 108 0Q45 32 0 0', '#000000')
      )
    )
  const panes = repeat(8, (i) => box((i % 4) * 470, Math.floor(i / 4) * 560, 430, 520, '#ffffff'))
  return [
    // First the sunlit places in white, then the wall that they lie on.
    blurred(11, `<g transform="matrix(1 .13 -.24 1 130 -70)">${panes}</g>`),
    blurred(
      6,
      placed(1880, -20, 140, 1.1, twig(550)) +
        placed(1900, 220, 165, 1, twig(420)) +
        placed(-60, 1180, -52, 1.2, twig(460))
    ),
    blurred(
      13,
      placed(1700, -80, 160, 1.2, twig(500)) +
        placed(-80, 900, -30, 1, twig(330)) +
        placed(1900, 640, 190, 1, twig(280))
    ),
    shade((x, y, [sun]) =>
      mix(
        mix('#d9bfa0', '#c7a78a', (x + y) / 3000),
        mix('#fff3d6', '#fdd9a0', (x + y) / 3000),
        sun * 0.92 + 0.025 * fractal(x / 5, y / 5, 2) + 0.04
      )
    )
  ]
}
