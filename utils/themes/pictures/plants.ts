import { css, mix, ramp, smooth, times } from '../kit/colour.ts'
import {
  blurred,
  bokeh,
  disc,
  faded,
  graded,
  mirrored,
  pick,
  placed,
  random,
  repeat,
  scatter,
  shadowed,
  shape,
  stroke,
  through,
  trace,
  type Point
} from '../kit/markup.ts'
import { fractal } from '../kit/noise.ts'
import { HEIGHT, outwards, shade, vignette, WIDTH, type Picture } from '../kit/picture.ts'
import { halo } from '../kit/sky.ts'

/** A palm frond of length 600 that grows upwards from its origin. */
function frond(dark: string, light: string, bend: number) {
  const stem = (t: number): Point => [bend * t * t, -600 * t]
  const leaflets = repeat(44, (i) => {
    const [t, side] = [0.14 + (i / 44) * 0.86, i % 2 ? 1 : -1]
    const leaflet =
      shape('M0 0Q-19 -90 8 -200Q2 -90 0 0', dark) + shape('M0 0Q1 -90 8 -200Q22 -90 0 0', light)
    return placed(
      ...stem(t),
      side * (72 - t * t * 62) + (bend * t) / 5.5,
      0.5 + 0.55 * Math.sin(t * 2.7),
      leaflet
    )
  })
  return leaflets + stroke(trace(stem), light, 4)
}

/** A broad leaf of length 420 with ribs. */
function broadLeaf(dark: string, light: string, rib: string) {
  const half = (side: number) => `M0 0C${side * 170} -30 ${side * 150} -270 0 -420Z`
  const ribs = repeat(11, (i) => {
    const reach = 104 * Math.sin((0.3 + (i / 11) * 0.65) * Math.PI) ** 1.15
    return `M0 ${-14 - i * 32}q${reach * 0.65} -16 ${reach} ${-62 + i * 2}`
  })
  return (
    graded(half(-1), [light, dark]) +
    graded(half(1), [dark, light]) +
    mirrored(stroke(ribs, rib, 1.8, 0.55)) +
    stroke('M0 200V-400', rib, 3.5, 0.85)
  )
}

export const Plant: Picture = () => {
  const next = random(8)
  // From the edge of the sheet towards its middle.
  const wreath = (count: number, out: number, leaf: (index: number) => string) =>
    repeat(count, (i) => {
      const angle = ((i + next() * 0.6) / count) * 2 * Math.PI
      const reach = out / Math.max(Math.abs(Math.cos(angle)), Math.abs(Math.sin(angle))) ** 0.7
      return placed(
        900 + Math.cos(angle) * 900 * reach,
        600 + Math.sin(angle) * 660 * reach,
        (angle * 180) / Math.PI - 90 + (next() - 0.5) * 70,
        0.7 + next() * 0.3,
        leaf(i)
      )
    })
  const lifted = (markup: string) => shadowed(12, '#001516', 0.65, markup)
  return [
    shade((x, y) => mix('#064745', '#012b2d', outwards(x, y))),
    blurred(
      4,
      wreath(18, 1.02, () => frond('#07504b', '#0b5c54', next() * 240 - 120))
    ),
    lifted(
      wreath(16, 1.06, (i) =>
        i % 3 === 1 ? broadLeaf('#7f3329', '#c4664a', '#eeb18c') : broadLeaf('#0c5648', '#2a8568', '#8cc7a0')
      )
    ),
    lifted(wreath(9, 1.3, () => frond('#26795c', '#54a377', next() * 300 - 150)))
  ]
}

export const Grass: Picture = () => {
  const next = random(5)
  const blades = (count: number, height: number, width: number, colours: string[], dew = 0) =>
    repeat(count, () => {
      const x = next() * (WIDTH + 100) - 50
      const tall = height * (0.35 + next() * 0.65) * (0.5 + 0.85 * smooth(200, 900, Math.abs(x - 900)))
      const [lean, w, tone] = [(next() - 0.5) * tall * 0.85, width * (0.6 + next() * 0.6), next() * 0.4]
      const side = (offset: number) =>
        `M${offset} 0Q${offset * 1.3 + lean * 0.1} ${-tall * 0.7} ${lean} ${-tall}Q${lean * 0.1} ${-tall * 0.7} 0 0Z`
      const half = (offset: number, light: number) =>
        graded(side(offset), [
          css(ramp(colours, tone + light + 0.45)),
          css(ramp(colours, tone * 0.5 + light))
        ])
      const drop =
        disc(0, 0, 7, '#d9f2b8') + faded(0.5, disc(0.6, -1, 5.4, '#5c9c3c')) + disc(-2, -2.5, 1.9, '#ffffff')
      return placed(
        x,
        HEIGHT + 10,
        0,
        1,
        half(-w, 0.14) +
          half(w, 0) +
          (next() < dew ? placed(lean * 0.672, -tall * 0.864, 0, 0.8 + next() * 0.7, drop) : '')
      )
    })
  return [
    shade((x, y) =>
      ramp(
        ['#f1f7cf', '#cfe79a', '#9ccb62', '#5fa343'],
        (y / HEIGHT) * 0.85 + x / 9000 + 0.2 * fractal(x / 380, y / 380, 2)
      )
    ),
    repeat(80, () =>
      bokeh(next() * WIDTH, next() * 900, 16 + next() ** 2 * 56, '#ffffe8', 0.08 + next() * 0.24)
    ),
    blurred(13, blades(200, 860, 14, ['#5fa343', '#93c85a', '#c9e588'])),
    blurred(4, blades(200, 700, 12, ['#38812f', '#69b040', '#b0d964'])),
    blades(190, 600, 12, ['#17501f', '#3d8c2c', '#7cc03e', '#c0e068'], 0.3),
    halo(150, 0, 420, '#fffbd8', 0.6)
  ]
}

/** Leaves of about 200 across, with their veins; the stalk points down. */
const MAPLE: Point[] = [
  [0, -112],
  [13, -78],
  [29, -86],
  [22, -34],
  [50, -64],
  [54, -48],
  [92, -56],
  [78, -20],
  [92, -12],
  [48, 20],
  [58, 42],
  [22, 36],
  [0, 44]
]
const LEAF_KINDS = [
  { half: `${through(MAPLE)}Z`, veins: 'M0 40V-98M0 36L78 -44M0 36L46 35M0 -40L16 -66M40 -5L74 -12' },
  {
    half: 'M0 -105C30 -70 72 -20 40 30Q24 52 0 56Z',
    veins: `M0 56V-92${repeat(5, (i) => `M0 ${44 - i * 25}l${40 - i * 6} -28`)}`
  },
  {
    half: 'M0 -108Q22 -104 16 -76Q48 -92 28 -44Q68 -58 34 -8Q66 -10 24 28Q30 46 0 56Z',
    veins: 'M0 56V-96M0 -44L26 -72M0 -8L40 -40M0 24L38 0'
  },
  {
    half: 'M0 -44Q8 -78 34 -72Q76 -58 88 -16Q20 -2 0 56Z',
    veins: repeat(7, (i) => `M0 50Q${i * 2} 0 ${10 + i * 11.5} ${-62 + i * i * 1.1}`)
  }
]

export const Leaves: Picture = () => {
  const next = random(3)
  const autumn = ['#a8321f', '#d4581f', '#e88a25', '#eeb93a', '#a9a23a']
  const fall = (gap: number, from: number, size: number) =>
    scatter(next, gap, (x, y) =>
      smooth(from, from + 0.2, Math.max(outwards(x, y), Math.abs(x - 900) / 1080, Math.abs(y - 600) / 760))
    )
      .map(([x, y]) => {
        const [{ half, veins }, tone] = [pick([LEAF_KINDS[0], ...LEAF_KINDS], next()), next()]
        const colours = (light: number) =>
          [tone - 0.15, tone + 0.15].map((at) => css(times(ramp(autumn, at), light)))
        const blade =
          graded(half, colours(0.93)) +
          `<g transform="translate(.5) scale(-1 1)">${graded(half, colours(1.04))}</g>`
        return placed(
          x,
          y,
          next() * 360,
          size * (0.65 + next() * 0.45),
          blade + mirrored(stroke(veins, '#ffe2a0', 1.3, 0.5)) + stroke('M0 36Q0 75 9 100', '#7c3f1c', 3)
        )
      })
      .join('')
  return [
    shade((x, y) => mix('#fbf0d9', '#edd3a6', outwards(x, y) ** 2 + 0.12 * fractal(x / 200, y / 200, 5))),
    faded(0.22, fall(190, 0.4, 0.6)),
    shadowed(5, '#5c2c0c', 0.35, fall(112, 0.56, 1)),
    shadowed(9, '#5c2c0c', 0.4, fall(140, 0.64, 1.15))
  ]
}

export const Feather: Picture = () => {
  const next = random(11)
  const feather = (tip: string) => {
    const bend = next() * 160 - 80
    const shaft = (t: number): Point => [bend * t * t, 260 - 520 * t]
    const barbs = repeat(420, (i) => {
      const [t, side] = [0.14 + (i / 420) * 0.84, i % 2 ? 1 : -1]
      const down = smooth(0.34, 0.14, t)
      // Barbs cling together, and part in a few places.
      const parting = (((t * 5.3 + side * 0.3 + bend) % 1) + 1) % 1
      const reach = side * 74 * Math.sin((0.16 + t * 0.84) * Math.PI) ** 0.55 * (1 + down * (next() - 0.6))
      const rise = 52 + t * 16 - parting * 10 + down * (next() * 110 - 80)
      const [x, y] = shaft(t)
      return stroke(
        `M${x} ${y}q${reach * 0.6} ${-rise * 0.35 - down * 20} ${reach + bend * t * 0.2} ${-rise}`,
        css(mix(mix('#ffffff', tip, smooth(0.45, 1, t)), '#b7a8cc', (side + 1) * 0.05 + next() ** 2 * 0.3)),
        1.8 - down * 1.1,
        0.9 - down * 0.3
      )
    })
    return barbs + stroke(trace(shaft), '#c9b7c6', 3.6, 0.7) + stroke(trace(shaft), '#ffffff', 2.2)
  }
  const lay = (places: number[][]) =>
    places
      .map(([x, y, angle, size]) =>
        placed(x, y, angle, size, feather(pick(['#ffffff', '#f2c4cf', '#b9d3dc'], next())))
      )
      .join('')
  return [
    shade((x, y) =>
      ramp(['#d9c2d6', '#bba9cd', '#9a95c0'], (x + y) / 3000 + 0.15 * fractal(x / 600, y / 600, 2))
    ),
    faded(
      0.5,
      blurred(
        7,
        lay([
          [520, 130, 70, 0.7],
          [1240, 1080, -110, 0.8],
          [1400, 520, 30, 0.6],
          [420, 720, -40, 0.55]
        ])
      )
    ),
    shadowed(
      14,
      '#4d3f6e',
      0.35,
      lay([
        [130, 330, 16, 1.15],
        [190, 930, -32, 1],
        [1670, 830, -12, 1.25],
        [1570, 190, 58, 0.9],
        [760, 1110, 80, 0.65],
        [1000, 70, -76, 0.55]
      ])
    )
  ]
}

/** Fans of jade, row over row. */
export const Green: Picture = () => [
  repeat(23 * 11, (i) => {
    const row = Math.floor(i / 11)
    const [x, y] = [(i % 11) * 200 - (row % 2) * 100, row * 62 - 60]
    const tone = 0.55 - (x + y) / 9000 + 0.4 * fractal(x / 330, y / 260, 3)
    const jade = (lift: number) => css(ramp(['#14583f', '#237a54', '#3f9c6a', '#7cc394'], tone + lift))
    const ribs = repeat(
      15,
      (rib) => `M0 100L${Math.sin((rib - 7) * 0.2) * 96} ${-Math.cos((rib - 7) * 0.2) * 96}`
    )
    const round = 'M-100 0a100 100 0 1 0 200 0a100 100 0 1 0 -200 0'
    return placed(
      x,
      y,
      0,
      1,
      graded(round, [jade(0.16), jade(-0.2), jade(-0.6)]) +
        stroke(ribs, '#d5f0d0', 1, 0.14) +
        stroke(round, '#cfe8bc', 1.8, 0.5)
    )
  }),
  vignette(0.2)
]
