import { css, mix, ramp, smooth, times } from '../kit/colour.ts'
import {
  blurred,
  box,
  disc,
  faded,
  glow,
  graded,
  pick,
  placed,
  random,
  repeat,
  ring,
  shadowed,
  shape,
  shining,
  stroke,
  through,
  trace,
  TURN,
  type Point
} from '../kit/markup.ts'
import { fractal, hash } from '../kit/noise.ts'
import { HEIGHT, outwards, shade, vignette, WIDTH, type Picture } from '../kit/picture.ts'

/** Waves cut from paper. */
export const Curve: Picture = () => {
  const colours = ['#fbd9b8', '#f8ad8a', '#ee7f7a', '#c85a83', '#8a4684']
  const sheets = (turn: number, phase: number) =>
    repeat(6, (i) => {
      const cut = trace(
        (t) => [
          t * 2600 - 1300,
          190 + i * 92 + 85 * Math.sin(t * 10.5 + i * 0.42 + phase) + 34 * Math.sin(t * 19 - i * 0.5)
        ],
        260
      )
      const tones = [i / 5.5, (i + 1.3) / 5.5].map((at) => css(ramp(colours, at)))
      return shadowed(
        11,
        '#4a1740',
        0.42,
        placed(900, 600, turn, 1, graded(`${cut}V1300H-1300Z`, tones, { x2: 1, y2: 0 }))
      )
    })
  return [shade((x, y) => mix('#fdebd6', '#fbd9b8', outwards(x, y))), sheets(-32, 0.4), sheets(148, 2.4)]
}

export const GeometricalShape: Picture = () => {
  const next = random(19)
  const colours = ['#efe4cf', '#efe4cf', '#e2b04f', '#cf6f4d', '#35586b', '#8fb0a4']
  const figures = [
    'M-75 -75H75A150 150 0 0 1 -75 75Z',
    ring(0, 0, 56),
    'M-75 -75H75L-75 75Z',
    'M-75 75A75 75 0 0 1 75 75ZM-75 0A75 75 0 0 1 75 0Z',
    'M-75 -75A150 150 0 0 1 75 75A150 150 0 0 1 -75 -75Z',
    'M-75 -75H75A150 150 0 0 1 -75 75V0A75 75 0 0 0 0 -75Z',
    repeat(3, (i) => `M-75 ${-75 + i * 50}h150v25h-150Z`)
  ]
  return [
    repeat(12 * 8, (i) => {
      const ground = pick(colours, next())
      const figure = pick(
        colours.filter((colour) => colour !== ground),
        next()
      )
      return placed(
        (i % 12) * 150 + 75,
        Math.floor(i / 12) * 150 + 75,
        Math.floor(next() * 4) * 90,
        1,
        box(-75.5, -75.5, 151, 151, ground) + shape(pick(figures, next()), figure)
      )
    }),
    shade((x, y, below) => mix(below, '#efe4cf', 0.14 + 0.6 * smooth(0.75, 0.3, outwards(x, y))))
  ]
}

/** A crumpled sheet of triangles. */
export const Geometry: Picture = () => {
  const corner = (i: number, j: number): Point => [
    (i - 1 + (j % 2) * 0.5 + (hash(i, j) - 0.5) * 0.62) * 150 - 40,
    (j - 1 + (hash(j, i + 50) - 0.5) * 0.62) * 130
  ]
  const facet = (corners: number[][]) => {
    const points = corners.map(([i, j]) => corner(i, j))
    const [a, b, c] = corners.map(([i, j]) => hash(i + 7, j + 70))
    const colour = ramp(
      ['#4fd0c0', '#2a9fc0', '#3566b8', '#4a3d9e', '#6b3590'],
      (points[0][0] + points[0][1] * 0.9) / 2800
    )
    const light = 1 + (a - b) * 0.15 + (a - c) * 0.1
    const outline = `${through(points)}Z`
    return (
      stroke(outline, css(colour), 1.5) +
      graded(outline, [css(times(colour, light + 0.04)), css(times(colour, light - 0.05))], { x2: 1, y2: 1 })
    )
  }
  return [
    repeat(15 * 12, (cell) => {
      const [i, j] = [cell % 15, Math.floor(cell / 15)]
      const odd = j % 2
      return (
        facet([
          [i, j],
          [i + 1, j],
          [i + odd, j + 1]
        ]) +
        facet([
          [i + 1 - odd, j],
          [i, j + 1],
          [i + 1, j + 1]
        ])
      )
    })
  ]
}

/** Blocks of many sizes and heights, fitted together. */
export const Rectangle: Picture = () => {
  const next = random(9)
  const levels = ['', '', '', '']
  const divide = (x: number, y: number, width: number, height: number) => {
    if (width * height > 16_000 + next() ** 2 * 50_000) {
      const share = 0.32 + next() * 0.36
      const [left, top] = width * (0.5 + next()) > height ? [width * share, 0] : [0, height * share]
      divide(x, y, left || width, top || height)
      divide(x + left, y + top, width - left, height - top)
      return
    }
    const level = Math.floor(next() * levels.length)
    const isAccent = level === 3 && next() < 0.25
    const colour = isAccent
      ? mix('#f2c583', '#eea277', next())
      : ramp(['#cfeadf', '#8fcbbf', '#56a3a5', '#357f8c'], 0.32 + (x * 0.6 + y) / 4200 - level * 0.09)
    const face = `M${x} ${y}h${width}v${height}h${-width}Z`
    levels[level] +=
      graded(face, [css(times(colour, 1.03)), css(times(colour, 0.97))], { x2: 1, y2: 1 }) +
      stroke(`M${x + 0.7} ${y + height}V${y + 0.7}H${x + width}`, '#ffffff', 1.4, 0.35)
  }
  divide(-20, -20, WIDTH + 40, HEIGHT + 40)
  return [box(0, 0, WIDTH, HEIGHT, '#56a3a5'), ...levels.map((blocks) => shadowed(9, '#0e3c46', 0.4, blocks))]
}

/** Ribbons of golden threads. */
export const ElegantLine: Picture = () => {
  const ribbon = (phase: number) =>
    repeat(38, (i) => {
      const s = i / 37
      const thread = trace(
        (t) => [
          t * 2500 - 1250,
          470 +
            95 * Math.sin(t * 8 + phase + s * 1.5) +
            (s - 0.5) * 300 * Math.sin(t * 6.2 + phase * 2 + s * 0.9)
        ],
        200
      )
      return stroke(
        thread,
        css(ramp(['#b9803e', '#f6dc9c', '#c8924c'], s)),
        i % 9 ? 1.2 : 2.2,
        0.45 + 0.45 * Math.sin(s * Math.PI)
      )
    })
  return [
    shade((x, y) => ramp(['#64213a', '#4a162d', '#2c0c1d'], outwards(x + 150, y + 100))),
    faded(0.3, placed(900, 600, 52, 1.35, ribbon(1.4)) + placed(900, 600, 232, 1.35, ribbon(3.4))),
    placed(900, 600, -48, 1.3, ribbon(0.6)) + placed(900, 600, 132, 1.3, ribbon(2.2))
  ]
}

/** The tracks of a circuit board, running in from both sides. */
export const Technology: Picture = () => {
  const next = random(14)
  const bundle = (top: number, count: number, reach: number) => {
    const [turn, jog] = [70 + next() * 170, (next() < 0.5 ? -1 : 1) * (36 + next() * 50)]
    return repeat(count, (i) => {
      const [y, bend] = [top + i * 19, turn - Math.sign(jog) * i * 8]
      const end = bend + Math.abs(jog) + 20 + next() * reach
      const isLive = next() < 0.25
      const track = stroke(
        `M-10 ${y}H${bend}l${Math.abs(jog)} ${jog}H${end - 5}${ring(end, y + jog, 5)}`,
        isLive ? '#5ff0ff' : '#1c93ad',
        2,
        isLive ? 0.95 : 0.6
      )
      return isLive
        ? track + glow(end, y + jog, 34, '#40dfff', 0.55) + disc(end, y + jog, 3, '#e6ffff')
        : track
    })
  }
  const side = (reach: number) => repeat(7, (i) => bundle(20 + i * 176, 4 + Math.floor(next() * 3), reach))
  const bothSides = (reach: number) => side(reach) + placed(WIDTH, 1200, 180, 1, side(reach))
  const combs = repeat(23 * 19, (i) => {
    const row = Math.floor(i / 23)
    const [x, y] = [((i % 23) + (row % 2) / 2) * 83.1, row * 72]
    return stroke(
      trace((t) => [x + 45 * Math.sin(t * TURN), y + 45 * Math.cos(t * TURN)], 6),
      '#35c3e0',
      1,
      0.16 * smooth(-0.2, 0.5, fractal(x / 380, y / 380, 2))
    )
  })
  return [
    shade((x, y) => ramp(['#0a4258', '#06283c', '#03121f'], outwards(x, y))),
    combs,
    faded(0.35, blurred(3, bothSides(560))),
    shining(5, bothSides(260)),
    vignette(0.15)
  ]
}
