/*
 * Builds scenes as lists of layers, SVG markup and shaders on the pixels, which are painted in
 * list order from back to front. What comes later covers what came before, and a shader that
 * mirrors the scene in water sees only the layers ahead of it, so the order matters. Places are in
 * units of the sheet with y growing downwards, so a smaller y is higher. Chance comes from fixed
 * seeds and from noise by place; where helpers share one run of chance, the order of their calls
 * shapes the picture too.
 */
import { bell, clamp, css, lit, mix, ramp, smooth, times } from '../kit/colour.ts'
import {
  birds,
  blurred,
  box,
  disc,
  edge,
  faded,
  glow,
  graded,
  hill,
  mist,
  placed,
  random,
  repeat,
  shape,
  stroke,
  through,
  trace,
  wood,
  type Edge
} from '../kit/markup.ts'
import { cells, crests, fractal, noise, relief } from '../kit/noise.ts'
import { HEIGHT, shade, vignette, WIDTH, type Picture } from '../kit/picture.ts'
import { air, halo, overcast, rays } from '../kit/sky.ts'
import { terrain } from '../kit/terrain.ts'

/** 0 in the middle, 1 at the left and right edge: the land rises beside the book. */
const aside = (x: number) => Math.abs(x / (WIDTH / 2) - 1)

/**
 * Taking away from y lifts the ridge. At the edges `aside` is 1 and `smooth` gives 0.97, so nearly
 * the whole `depth` is added there and nothing in the middle.
 */
const valley =
  (ridge: Edge, depth: number): Edge =>
  (x) =>
    ridge(x) - depth * smooth(0.1, 1.1, aside(x))

export const Mount: Picture = () => [
  air(['#8f97c6', '#c3bcdb', '#f6dcd6'], 480),
  halo(1480, 250, 300, '#ffe9d2', 0.75),
  faded(0.9, disc(1480, 215, 52, '#fff8ee')),
  ...Array.from({ length: 7 }, (_, row) => {
    const ridge = valley(
      edge({
        seed: 31 + row * 7,
        y: 560 + row * 125,
        rise: 270,
        scale: 430 + row * 25,
        rough: 0.43,
        sharp: true
      }),
      30 + row * 12
    )
    // The ridge is worked out once for each half unit, not again for every pixel of a column. A
    // pixel's x stays below WIDTH, so x * 2 never runs past the end.
    const tops = Array.from({ length: 2 * WIDTH }, (_, half) => ridge(half / 2))
    const colour = ramp(['#b5b2d6', '#9397c4', '#6f78ab', '#4b5586', '#2c3459'], row / 6)
    const haze = ramp(['#ead8e0', '#c4c0de', '#939ac6', '#5a6498'], row / 6)
    return shade((x, y, below) => {
      const depth = y - tops[Math.floor(x * 2)]
      // From one unit above the ridge to one below, the last mix blends the edge, so that it does
      // not look jagged.
      if (depth < -1) return below
      // Fog is measured from a plain line, 135 above the ridge's base height in the first row, not
      // from the jagged ridge. So it lies level in the valley while the crests stand out of it.
      const belowRidge = y - (425 + row * 120 - (30 + row * 12) * aside(x))
      const fog = smooth(-40, 230, belowRidge + 70 * fractal(x / 330 + row * 9, y / 110, 4))
      return mix(below, mix(colour, haze, fog), smooth(-1, 1, depth))
    })
  }),
  birds(
    [
      [170, 150, 1],
      [215, 122, 0.8],
      [250, 168, 0.7]
    ],
    '#4b5586',
    13
  )
]

export const SnowMountain: Picture = () => [
  air(['#1d55a6', '#5b93d3', '#cfe2f4'], 700),
  overcast({ horizon: 720, cover: -0.12, light: '#ffffff', shadow: '#c3d5ec', seed: 7 }),
  terrain({
    horizon: 690,
    eye: 0.62,
    near: 0.7,
    far: 10,
    sun: [-0.9, 0.42, 0.05],
    // x / z is the same all along a column and reaches 0.64 at the edges of the sheet. So the
    // mountains grow with distance and towards the sides, and the middle stays lower at any depth.
    height: (x, z) =>
      crests(x * 0.42 + 3.1, z * 0.42 + 8.4) *
      (0.35 + 0.85 * smooth(1, 4.4, z) + 0.75 * smooth(0.1, 0.62, Math.abs(x / z)) * smooth(0.9, 3.4, z)),
    colour: ({ x, z, height, level, sun }) => {
      // Rock shows where the ground is steep: none from a sum of 0.47 up, full from 0.37 down. The
      // noise frays the border between rock and snow.
      const rock = smooth(
        0.47,
        0.37,
        level + 0.12 + 0.3 * fractal((x + z) * 9, (height + x * 0.5) * 13, 5, 0.68)
      )
      const ground = mix(
        mix(mix('#4f74b4', '#92b0de', level), '#fffcf6', sun * 1.25),
        mix('#2c3f69', '#6f7387', sun * (0.7 + fractal(x * 40, height * 25, 3, 0.7))),
        rock * 0.8
      )
      // Fog fills the low ground: none above a height of about 0.26, thickest from -0.05 down.
      const fog = smooth(0.26, -0.05, height + 0.14 * fractal(x * 2.2, z * 2.2, 4))
      return mix(mix(ground, '#b4cdec', (z - 1.5) / 9), '#d0e0f5', fog * 0.85)
    }
  })
]

/**
 * The land, the woods and the water share this line, so they move together.
 */
const SHORE = 850

export const Mountain: Picture = () => [
  air(['#5f9fb8', '#b5d3d2', '#fbe6c2'], 720),
  overcast({ horizon: 760, cover: -0.02, light: '#fff1dc', shadow: '#b9b6bd', seed: 21 }),
  terrain({
    horizon: SHORE - 70,
    eye: 0.1,
    near: 2,
    far: 9,
    sun: [0.9, 0.38, -0.2],
    // The height starts at 0 where z is 2, and there the land meets the water: 780 + 0.1 * 1400 /
    // 2 = 850, which is SHORE. Another `near`, `eye` or horizon would open a gap or an overlap.
    height: (x, z) =>
      crests(x * 0.55 + 11.3, z * 0.55 + 2.2) *
      smooth(2, 4.1, z) *
      (1.15 + 0.85 * smooth(0.08, 0.55, Math.abs(x / z))),
    colour: ({ x, z, height, level, sun }) => {
      const green = smooth(0.75, 0.3, height + (0.7 - level) * 0.9 + 0.2 * fractal(x * 6, z * 6, 4))
      const strata = 1 + 0.2 * fractal(x * 14, height * 30, 4, 0.7)
      const rock = times(mix(mix('#3f4660', '#767c96', level * 1.6), '#f8bd84', sun * 1.1), strata)
      const ground = mix(rock, mix('#1d3f40', '#7f9443', sun * 1.3), green)
      return mix(ground, '#b9cbd0', (z - 2) / 8 + 0.18 * bell(height, 0.14))
    }
  }),
  wood(() => SHORE - 20, { seed: 4, count: 900, size: 34, fill: '#24484a' }),
  wood(() => SHORE - 16, {
    seed: 9,
    count: 200,
    size: 110,
    fill: '#153334',
    where: (x) => smooth(0.62, 0.95, aside(x))
  }),
  shade((x, y, below, look) => {
    const depth = y - SHORE
    if (depth < 0) return below
    // The logarithm packs the waves close at the shore and spreads them towards the viewer, while
    // the growing divisor makes them wider.
    const wave = noise(x / (40 + depth * 0.5), (900 * Math.log(depth + 90)) / 14)
    // Mirrors the scene above the shore, squeezed by 1.5: the bottom of the sheet, 350 below the
    // shore, shows what stands about 525 above it. The waves bend the image more the nearer it
    // comes. Two samples, 4 apart, are averaged to soften it.
    const image = (shift: number) =>
      look(x + wave * depth * 0.035, SHORE - depth * 1.5 - 2 + wave * depth * 0.04 + shift)
    const water = mix(mix(image(-2), image(2), 0.5), '#17606a', 0.3 + depth / 1000)
    return lit(water, '#d8efe8', 0.35 * bell(depth, 4))
  })
]

export const Grassland: Picture = () => [
  air(['#4f9be0', '#9ccbf0', '#e9f4f2'], 430),
  overcast({ horizon: 440, cover: 0.05, light: '#ffffff', shadow: '#bccde0', seed: 3 }),
  terrain({
    horizon: 400,
    eye: 0.62,
    near: 0.55,
    far: 22,
    sun: [-0.85, 0.36, 0.2],
    // The hills swell with distance, from about 0.25 at the near end to 0.81 at the far end, as
    // they would look flat so far off otherwise.
    height: (x, z) => 0.2 + (0.24 + z * 0.026) * fractal(x * 0.62 + 4.2, z * 0.8 + 1.7, 3, 0.27),
    colour: ({ x, z, sun }) => {
      const turf = fractal(x * 2.5, z * 2.5, 8, 0.68)
      // The wide noise lays cloud shadows on the grass, which take up to 55 percent of the sun.
      // The fine turf is added after, so it still shows in them.
      const light = sun * 1.55 * (1 - 0.55 * smooth(0.1, 0.4, fractal(x * 0.7 + 9, z * 0.9, 3))) + turf * 0.11
      return mix(
        ramp(['#2c6543', '#55923d', '#93bb45', '#cdd96a'], light),
        '#b4d3dc',
        1 - Math.exp(-((z / 11) ** 1.4))
      )
    }
  }),
  flock(5, 140, 900) + flock(8, 1650, 720)
]

function flock(seed: number, x: number, y: number) {
  const next = random(seed)
  // The first four discs of wool have a positive sine and so lie lower; they are darker, as the
  // shaded belly.
  const sheep =
    faded(0.3, '<ellipse cx="8" cy="9" rx="14" ry="3" fill="#17402a"/>') +
    stroke('M-5 3v6M5 3v6', '#23271f', 1.8) +
    repeat(7, (i) =>
      disc(Math.cos(i * 0.9) * 6, Math.sin(i * 0.9) * 2.6 - 1, 4.4, i < 4 ? '#e6e4d4' : '#fbf8ec')
    ) +
    '<ellipse cx="-11" cy="1" rx="3" ry="4" fill="#23271f"/>'
  // Each sheep stands 11 lower than the last and so covers it, as a nearer one should. The size
  // follows the flock's y: 900 gives 0.82, 720 gives 0.65.
  return repeat(11, (i) => placed(x + (next() - 0.5) * 250, y + i * 11, 0, y / 1100, sheep))
}

export const Snowfield: Picture = () => {
  const rows = [0, 1, 2, 3, 4].map((row) =>
    valley(
      edge({ seed: 12 + row * 5, y: 500 + row * 160, rise: 130 + row * 20, scale: 620, rough: 0.12 }),
      25
    )
  )
  const firs = (row: number) => {
    const next = random(row + 3)
    // The first and the last row have no firs, so the division by `row` below never meets a 0.
    const count = [0, 22, 9, 4, 0][row]
    return repeat(count, (i) => {
      const x = i % 2 ? 1810 - (next() * 420) / row : (next() * 420) / row - 10
      return placed(
        x,
        rows[row](x) + 14 + i * row * 2,
        0,
        (0.2 + row * row * 0.13) * (0.7 + next() * 0.5),
        snowyFir(next)
      )
    })
  }
  return [
    air(['#a9c4e6', '#dcdcee', '#ffe7d6'], 430),
    halo(330, 300, 240, '#fff0d0', 0.95),
    wood((x) => rows[0](x) - 8, {
      seed: 2,
      count: 520,
      size: 34,
      fill: '#b3bcd9',
      where: (x) => 0.4 + noise(x / 200, 0.5)
    }),
    ...rows.flatMap((ridge, row) => {
      // Starts 40 to the left of the sheet and ends 40 to the right, so entry x holds the ridge at
      // x - 40 and entry x + 80 the ridge at x + 40.
      const tops = Array.from({ length: WIDTH + 81 }, (_, x) => ridge(x - 40))
      // The firs follow their own slope and come before the next one, so nearer snow can cover
      // their feet.
      return [
        shade((x, y, below) => {
          const depth = y - ridge(x)
          if (depth < -1) return below
          // Positive where the snow rises to the right and so faces the sun at the left; it then
          // moves towards the warm white end of the ramp.
          const slope = (tops[Math.floor(x)] - tops[Math.floor(x) + 80]) / 80
          const drift =
            relief((x, y) => fractal(x / 420 + row, y / (26 + row * 14), 3, 0.4), x, y) * (2 + row)
          const snow = ramp(
            ['#fffaf3', '#eceffa', '#c9d6f0', '#aec2e8'],
            depth / 260 - slope * 1.3 + drift + 0.08
          )
          return mix(below, snow, smooth(-1, 1, depth))
        }),
        firs(row)
      ]
    })
  ]
}

/** 300 high, standing on its origin. */
function snowyFir(next: () => number) {
  const tiers = repeat(9, (tier) => {
    const [y, reach] = [-22 - tier * 29, 78 - tier * 8]
    // The lower edge sags and is scalloped, with fewer scallops higher up, then two curves meet in
    // a tip. Each of its 41 points takes a draw, so changing the steps or the tiers alters the
    // firs that follow.
    const bough = (drop: number, width: number) =>
      `${trace((t) => [(t * 2 - 1) * width, y + drop + 9 * Math.sin(t * Math.PI) + Math.abs(Math.sin(t * Math.PI * (6 - tier * 0.4))) * (7 + next() * 2)], 40)}Q${width * 0.3} ${y - 22} 0 ${y - 56}Q${-width * 0.3} ${y - 22} ${-width} ${y + drop}`
    // The snow lies 10 higher and a little narrower than the dark bough, which shows as a rim
    // beneath it.
    return (
      shape(bough(4, reach), '#44627a') +
      graded(bough(-6, reach * 0.94), ['#fffaf3', '#f0f2fb', '#b1c3e6'], { x2: 1, y2: 0.2 })
    )
  })
  return shape('M-20 6Q90 -4 300 50Q90 56 -20 6', '#8fa7d8', 0.35) + box(-5, -20, 10, 30, '#55566a') + tiers
}

export const Forest: Picture = () => [
  air(['#e6efdc', '#c7dcc9', '#9fc0b2'], 600),
  repeat(7, (row) => {
    const ridge = valley(
      edge({ seed: 5 + row * 3, y: 400 + row * 150, rise: 190, scale: 700, rough: 0.3 }),
      40 + row * 16
    )
    const colour = css(ramp(['#b0cbbd', '#83ad9e', '#528878', '#2b5d50', '#10332c'], row / 6))
    // Nearer rows have fewer and larger trees: 520 of size 38 at the back, about 81 of size 266 in
    // front.
    const trees = wood(ridge, {
      seed: row + 1,
      count: 520 / (1 + row * 0.9),
      size: 38 + row * row * 5 + row * 8,
      fill: colour
    })
    return (
      hill(ridge, colour) + trees + (row < 6 ? mist(230 + row * 150, 330, '#d3e4d4', 0.62 - row * 0.07) : '')
    )
  }),
  shade((x, y, below) =>
    mix(below, '#dbe9da', 0.5 * smooth(0, 0.7, fractal(x / 520, y / 130, 6)) * smooth(1250, 600, y))
  ),
  rays(260, -260, 1150, '#fff6d0', 0.4)
]

export const Seaside: Picture = () => [
  shade((x, y) => {
    // Seen from above; how far out the water is.
    const out = (HEIGHT - y) * 0.78 + (WIDTH - x) * 0.42 - 470 + 75 * fractal(x / 430, y / 430 + 3, 4, 0.42)
    const dry = times('#f1dfbd', 1 + 0.6 * relief((x, y) => fractal(x / 60, y / 40, 4), x, y))
    const sand = mix(dry, '#d3b98f', smooth(-110, -10, out + 40 * noise(x / 210, y / 210)) * 0.8)
    if (out < -6) return sand
    // The noise bends the grid of cells, so that their borders waver like light on a sea floor.
    const [u, v] = [x + 26 * fractal(x / 70, y / 70, 3), y + 26 * fractal(x / 70 + 9, y / 70, 3)]
    const [near, second] = cells(u / 52, v / 38)
    // Clamped before the power, as `out` may still be a little below 0 here and a negative number
    // to the power 0.8 is NaN.
    const sea = ramp(
      ['#c9d6b4', '#62cdc0', '#25aeb6', '#1188a6', '#0c6a93', '#0a557f'],
      clamp(out / 1250) ** 0.8 + 0.05 * fractal(x / 260, y / 200, 5)
    )
    // The nearest and second nearest points are equally far on a border between cells, so a
    // difference near 0 draws a net of light. It fades out as the water deepens.
    const water = lit(
      times(sea, 1 + 0.035 * fractal(u / 36, v / 16, 3)),
      '#d8fff4',
      0.16 * smooth(0.22, 0, second - near) * smooth(900, 100, out)
    )
    // A sharp front within 5 units, then a long tail: `length` behind the front, 0.37 is left.
    const surf = (behind: number, length: number) =>
      behind < 0 ? smooth(-5, 0, behind) : Math.exp(-behind / length)
    const ragged = 12 * fractal(x / 30, y / 30, 4)
    // One line of surf at the beach and a second about 210 further out, which the last noise
    // breaks into pieces.
    const froth =
      surf(out + ragged * 0.4, 55) +
      0.9 *
        surf(out - 210 + ragged + 80 * noise(x / 300, y / 300 + 7), 75) *
        smooth(-0.7, 0.1, noise(x / 400, y / 400 + 2))
    // Taking away the distance from the cell borders leaves thin foam only along them, as lace;
    // thick foam covers the cells too.
    const foam = smooth(0, 0.55, froth * 1.15 - (second - near) * 1.1 - 0.12 + ragged * 0.02)
    return mix(mix(sand, water, smooth(-6, 30, out)), '#ffffff', foam * 0.93 * smooth(0, 0.3, froth))
  }),
  parasol(1640, 1010, '#ee6a55') + parasol(1730, 850, '#f3b53f') + parasol(1450, 1115, '#2f8fb0')
]

function parasol(x: number, y: number, colour: string) {
  // A wedge reaches 14.3 to either side at 44 out, which is 18 degrees each way, so ten of them
  // close the circle.
  const cloth = repeat(10, (i) =>
    placed(0, 0, i * 36, 1, shape('M0 0L44 -14.3Q42 0 44 14.3Z', i % 2 ? '#fffdf6' : colour))
  )
  const towel = placed(
    -58,
    22,
    24,
    1,
    box(-16, -34, 32, 68, '#fffdf6', 2) + repeat(3, (i) => box(-16, -26 + i * 22, 32, 8, colour))
  )
  // `x` serves as the angle too, so that parasols at different places are turned differently: 1640
  // comes to 200 degrees.
  return (
    blurred(3, faded(0.25, disc(x + 20, y + 16, 44, '#5a4426'))) +
    placed(x, y, x, 1, towel + cloth + disc(0, 0, 3, '#7a6a55'))
  )
}

export const SunLight: Picture = () => {
  // Both fields of ears draw from this one run, so changing the far one also changes the near one.
  const next = random(6)
  const ears = (count: number, size: number, colours: string[]) =>
    repeat(count, () => {
      const x = next() * WIDTH
      const grains = repeat(9, (i) =>
        [-1, 1]
          .map((side) =>
            placed(
              side * 3,
              -300 - i * 10 - side * 2.5,
              side * 24,
              1 - i * 0.03,
              shape('M0 0Q-8 -10 0 -22Q8 -10 0 0', colours[(i + side + 1) % 3 ? 0 : 1]) +
                stroke(`M0 -20l${-side * 8} -52`, colours[0], 0.7, 0.8)
            )
          )
          .join('')
      )
      // The feet stand below the sheet, out of sight. Towards the sides they stand up to 120
      // higher, which leaves the middle lower.
      return placed(
        x,
        HEIGHT + 120 + next() * 130 - aside(x) ** 2 * 120,
        next() * 22 - 5,
        size * (0.8 + next() * 0.35),
        stroke('M-12 60Q2 -150 0 -310', colours[1], 2.6) + grains
      )
    })
  return [
    shade((x, y) =>
      ramp(
        ['#fffbe6', '#ffe9a6', '#f6d894', '#cfd8bd', '#93c0cf'],
        Math.hypot(x - 190, (y - 170) * 0.6) / 1650 - (smooth(200, 900, y) * x) / 4200
      )
    ),
    blurred(
      5,
      hill(edge({ seed: 3, y: 830, rise: 90, scale: 700 }), '#f6d98f') +
        graded(`M-20 850H1820V1220H-20Z`, ['#f3cf72', '#cf922e'])
    ),
    blurred(4, ears(190, 1.05, ['#f7d57c', '#dfa943'])),
    ears(70, 1.35, ['#e2a63a', '#b97a22']),
    rays(190, 170, 1400, '#fff7d6', 0.62),
    halo(190, 170, 150, '#ffffff', 1.7),
    repeat(5, (i) =>
      faded(0.13, disc(420 + i * i * 78, 310 + i * i * 47, [26, 54, 18, 80, 120][i], '#fffbe0'))
    )
  ]
}

const SEA_LEVEL = 760

export const Sunset: Picture = () => [
  air(['#3b2f68', '#7e437e', '#d25f6f', '#f9944f', '#ffc56b'], SEA_LEVEL),
  overcast({ horizon: SEA_LEVEL, cover: 0.1, light: '#ffab7a', shadow: '#5b3568', seed: 14 }),
  halo(1545, 690, 230, '#ffc25e', 1.1),
  glow(1545, 690, 150, '#fff2c0', 0.9) +
    disc(1545, 690, 54, '#fff8dc') +
    shape(
      `${trace((t) => [t * 620 - 10, SEA_LEVEL - (1 - t) ** 0.8 * (130 + 70 * fractal(t * 4, 2.5, 6))], 300)}H-10Z`,
      '#53305c'
    ),
  shade((x, y, below, look) => {
    const depth = y - SEA_LEVEL
    if (depth < 0) return below
    // Dividing by the depth stretches the waves from narrow at the horizon to about eleven times
    // as wide at the bottom.
    const wave = fractal(((x - 900) / (depth + 45)) * 3.2, 42 * Math.log(depth + 45), 3, 0.55)
    // The clamp keeps the mirrored place between 2 and 740 above the sea, so however high the
    // wave, it reads sky or land and not water.
    const image = look(
      x + wave * depth * 0.1,
      SEA_LEVEL - clamp(depth * 1.15 + 12 + wave * (40 + depth * 0.55), 2, 740)
    )
    // The sun's path lies below it at 1545, widens from 40 to about 170 at the bottom, and lights
    // only one side of the waves.
    const glitter = bell(x - 1545, 40 + depth * 0.3) * smooth(0.25, -0.4, wave) * smooth(620, 0, depth)
    return lit(
      times(mix(image, '#5a2d6e', 0.16 + depth / 900), 0.94 - depth / 1500),
      '#ffd98a',
      glitter * 1.1
    )
  }),
  placed(
    150,
    850,
    0,
    1,
    shape('M-38 0H42L30 11H-28Z M2 -4V-92Q30 -44 36 -4Z M-3 -4V-78L-34 -4Z', '#2c1c3c')
  ) +
    birds(
      [
        [1640, 480],
        [1690, 505, 0.7],
        [1600, 520, 0.6]
      ],
      '#47274f',
      14
    )
]

export const Building: Picture = () => [
  shade((x, y) =>
    mix(
      mix('#dcebf6', '#8fbbe0', Math.hypot(x - 760, y - 520) / 900),
      '#ffffff',
      0.7 * smooth(0, 0.7, fractal(x / 420, y / 300, 7, 0.55))
    )
  ),
  [
    [-2.3, -0.55, 1.4, 1, 3.3],
    [1.15, -1.9, 1.2, 1.2, 3.1],
    [-0.55, -2.3, 1.1, 1, 2.9],
    [-0.4, 1.3, 1.1, 1, 3],
    [1.25, -0.3, 1.3, 1, 2.7],
    [-2.2, -2, 1.1, 1.1, 2.5],
    [-2.1, 0.75, 1.2, 1.2, 2.4],
    [1.1, 1, 1.3, 1.2, 2.2]
  ]
    .map(tower)
    .join(''),
  halo(760, 520, 520, '#e9f3fb', 0.5),
  vignette(0.12)
]

/** A glass tower seen from the street, straight up: its plan and its height. */
function tower([left, front, width, depth, height]: number[], index: number) {
  // Both the chance and the colour of the glass follow from the tower's place in the list, so
  // moving it there changes its look.
  const next = random(index + 1)
  // Turns the plan by 0.2 radians and divides by the height, so upright edges run towards 900,
  // 580. A place 1 from the middle lies 1267 away at height 0.6, but 253 at height 3.
  const seen = (x: number, y: number, up: number): [number, number] => {
    const [cos, sin] = [Math.cos(0.2), Math.sin(0.2)]
    return [900 + ((x * cos - y * sin) * 760) / up, 580 + ((x * sin + y * cos) * 760) / up]
  }
  const glass = index % 3 === 1 ? ['#3d5468', '#7d93a3', '#e6ddd0'] : ['#1f4468', '#4c83b0', '#b9dcf0']
  const wall = (at: (share: number) => [number, number], light: number) => {
    const pane = (from: number, to: number, low: number, high: number) =>
      `${through([seen(...at(from), low), seen(...at(to), low), seen(...at(to), high), seen(...at(from), high)])}Z`
    // Fourteen columns by 34 floors. The gap of 0.004 around the panes lets the wall drawn beneath
    // show through as a frame.
    const panes = repeat(14 * 34, (i) => {
      const [column, floor] = [(i % 14) / 14, Math.floor(i / 14) / 34]
      const tone = light + floor * 0.5 + 0.25 * noise(column * 2 + index * 5, floor * 4) + next() * 0.06
      const up = (share: number) => 0.6 + (height - 0.6) * share
      return shape(
        pane(column + 0.004, column + 1 / 14 - 0.004, up(floor + 0.004), up(floor + 1 / 34)),
        css(ramp(glass, tone))
      )
    })
    return shape(pane(0, 1, 0.6, height), css(ramp(glass, light + 0.02))) + panes
  }
  // The viewer stands at 0, 0 of the plan, so the wall to draw is the one of each pair that lies
  // nearer to that.
  const [x, y] = [left > 0 ? left : left + width, front > 0 ? front : front + depth]
  // A tower that spans 0 in one direction hides both walls across it: from -0.55 with width 1.1 it
  // reaches 0.55, so only its front is drawn.
  const showsSide = left > 0 || left + width < 0
  const showsFront = front > 0 || front + depth < 0
  return (
    (showsSide ? wall((share) => [x, front + depth * share], 0.3) : '') +
    (showsFront ? wall((share) => [left + width * share, y], 0.06) : '')
  )
}
