import {
  type Edge,
  birds,
  cloud,
  crowns,
  disc,
  edge,
  glow,
  gradient,
  hill,
  isText,
  mist,
  peaks,
  random,
  ripples,
  sky,
  stars,
  wood
} from './landscapes.ts'

/** The almanac's pictures: a cover of one page and six landscapes of two. */
export const SCENES = {
  cover() {
    const rows: [string, number, number, number][] = [
      ['#f6b98a', 690, 190, 420],
      ['#ee9a72', 760, 200, 380],
      ['#d9735f', 850, 210, 340],
      ['#b04f57', 950, 220, 300],
      ['#7a3753', 1050, 210, 280],
      ['#452647', 1160, 200, 240]
    ]
    return [
      sky([
        [0, '#fbe6c9'],
        [0.45, '#fbd0a0'],
        [0.75, '#f7b184']
      ]),
      glow(590, 560, 420, '#fff3d6', 0.9),
      disc(590, 560, 128, '#fffaf0'),
      ...rows.map(([colour, y, rise, scale], index) =>
        hill(edge({ seed: 90 + index, y, rise, scale, rough: 0.42 }), colour)
      ),
      wood(edge({ seed: 95, y: 1160, rise: 200, scale: 240, rough: 0.42 }), {
        seed: 5,
        count: 190,
        size: 80,
        fill: '#452647'
      }),
      birds(
        [
          [250, 470, 1.4],
          [300, 440, 1],
          [345, 474, 0.9],
          [208, 440, 0.8]
        ],
        '#7a3753'
      )
    ].join('')
  },

  paper() {
    const slope = (x: number) => 1130 - Math.max(0, 980 - x) * 0.2 + 14 * Math.sin(x / 120)
    return [
      hill((x) => slope(x) - 60 - Math.max(0, 700 - x) * 0.14, '#f6e3c8'),
      hill(slope, '#f0cda6'),
      wood(slope, { seed: 2, count: 150, size: 74, fill: '#d9a27f', where: (x) => (x < 760 ? 0.8 : 0) }),
      hill((x) => slope(x) + 66, '#d9a27f')
    ].join('')
  },

  winter() {
    const far = edge({ seed: 11, y: 760, rise: 330, scale: 520, rough: 0.5, sharp: true })
    const near = edge({ seed: 27, y: 900, rise: 430, scale: 620, rough: 0.46, sharp: true })
    const shore = edge({ seed: 14, y: 930, rise: 70, scale: 300 })
    return [
      sky([
        [0, '#274472'],
        [0.3, '#6a86b5'],
        [0.52, '#e9b9b3'],
        [0.66, '#fbe3cf']
      ]),
      stars(4, 150, { depth: 330 }),
      glow(1716, 190, 200, '#fff', 0.4),
      disc(1716, 190, 42, '#fdf8ee'),
      peaks(far, '#dfe3ef', '#a9b5d2', 3),
      mist(640, 260, '#f3d9d2', 0.75),
      peaks(near, '#f7f6fa', '#8fa2c7', 7),
      mist(780, 200, '#dfe6f3', 0.8),
      wood(shore, { seed: 6, count: 260, size: 78, fill: '#46618c' }),
      hill(shore, '#e9eef7'),
      wood((x) => shore(x) + 60, {
        seed: 8,
        count: 90,
        size: 170,
        fill: '#1f3558',
        where: (x) => (Math.abs(x - 900) > 420 ? 1 : 0.08)
      }),
      hill(edge({ seed: 16, y: 1060, rise: 70, scale: 420 }), '#cfdaeb'),
      hill(edge({ seed: 17, y: 1150, rise: 80, scale: 520 }), '#1d3357')
    ].join('')
  },

  spring() {
    const rows: [string, number, number][] = [
      ['#b9cfc4', 700, 170],
      ['#93b9a0', 780, 170],
      ['#6fa27c', 870, 170],
      ['#4b885f', 970, 160]
    ]
    const arc = ['#e98b86', '#f3b58a', '#f6dc9a', '#a9d3a4', '#93bfdc', '#a9a5d6'].map(
      (colour, index) =>
        `<circle cx="1080" cy="960" r="${640 - index * 13}" fill="none" stroke="${colour}" stroke-width="13" opacity="0.42"/>`
    )
    const next = random(12)
    const rain = Array.from({ length: 260 }, () => {
      const [x, y, length] = [next() * 900 - 60, 340 + next() * 460, 26 + next() * 40]
      return `M${x.toFixed(0)} ${y.toFixed(0)}l${(-length * 0.22).toFixed(1)} ${length.toFixed(1)}`
    })
    return [
      sky([
        [0, '#5f7f95'],
        [0.4, '#a9c3cb'],
        [0.62, '#eef1df']
      ]),
      glow(1640, 330, 520, '#fff6d8', 0.8),
      ...arc,
      cloud(300, 240, 210, '#6f8a9b', 0.9, 1),
      cloud(690, 190, 170, '#86a0ad', 0.9, 2),
      cloud(1690, 600, 90, '#fff', 0.75, 3),
      cloud(40, 330, 150, '#8aa2ae', 0.8, 4),
      `<path d="${rain.join('')}" stroke="#e8f0f2" stroke-width="2" opacity="0.5" stroke-linecap="round"/>`,
      ...rows.map(([colour, y, rise], index) =>
        hill(edge({ seed: 30 + index, y, rise, scale: 420, rough: 0.34 }), colour)
      ),
      crowns(edge({ seed: 33, y: 970, rise: 160, scale: 420, rough: 0.34 }), {
        seed: 3,
        count: 60,
        size: 30,
        depth: 26,
        colours: ['#3f7553', '#5b9a68', '#7fb47b']
      }),
      `<path d="M980 912C1130 940 1010 985 1190 1010S1250 1080 1080 1130L1330 1130C1480 1070 1340 1020 1270 1000S1110 930 1000 912Z" fill="#dfeef0" opacity="0.85"/>`,
      hill(edge({ seed: 36, y: 1140, rise: 90, scale: 600, rough: 0.3 }), '#1f4a38')
    ].join('')
  },

  summer() {
    const next = random(31)
    const flowers = ['#f3f0e3', '#f4c95d', '#e4768a'].map((colour) => {
      const heads = Array.from({ length: 190 }, () => {
        const [x, far] = [next() * 1840 - 20, next()]
        if (x > 720 && x < 1180) return ''
        return `<circle cx="${x.toFixed(0)}" cy="${(1015 + Math.abs(x - 950) * -0.09 + far * 95).toFixed(0)}" r="${(2 + far * 4.5).toFixed(1)}"/>`
      })
      return `<g fill="${colour}">${heads.join('')}</g>`
    })
    const boat = (x: number, y: number, s: number) =>
      `<g transform="translate(${x} ${y}) scale(${s})"><path d="M0-62L0-6L34-6Z" fill="#fffdf6"/><path d="M-4-50L-4-6L-26-6Z" fill="#f3e6cf"/><path d="M-32 0L40 0L30 12L-24 12Z" fill="#24506b"/></g>`
    const cliff = (f: Edge, colour: string, shade: string) => hill(f, colour) + hill((x) => f(x) + 26, shade)
    return [
      sky([
        [0, '#4b9fd0'],
        [0.35, '#a6d8e6'],
        [0.55, '#fdf0d2']
      ]),
      glow(930, 470, 520, '#fffbe8', 0.95),
      disc(930, 470, 62, '#fffef8'),
      cloud(170, 560, 90, '#fff', 0.8, 8),
      cloud(1560, 540, 110, '#fff', 0.8, 9),
      `<rect x="-20" y="655" width="1840" height="600" fill="#3f93b4"/>`,
      mist(640, 60, '#fdf0d2', 0.7),
      ripples(2, { top: 668, bottom: 1080, count: 420, colour: '#8fd0dc', alpha: 0.5 }),
      ripples(3, {
        top: 660,
        bottom: 1080,
        count: 230,
        colour: '#fffbe8',
        alpha: 0.95,
        centre: 930,
        spread: 420
      }),
      boat(610, 720, 0.7),
      boat(1130, 764, 1.05),
      boat(760, 690, 0.4),
      cliff(
        (x: number) => edge({ seed: 41, y: 800, rise: 110, scale: 200 })(x) + Math.max(0, x - 260) * 1.9,
        '#5b9c6d',
        '#d9c5a0'
      ),
      cliff(
        (x: number) => edge({ seed: 42, y: 800, rise: 150, scale: 230 })(x) + Math.max(0, 1440 - x) * 1.7,
        '#6aa877',
        '#e3d0ac'
      ),
      hill((x) => 1040 - Math.abs(x - 950) * 0.11 + 10 * Math.sin(x / 90), '#2f7a57'),
      ...flowers,
      hill((x) => 1120 - Math.abs(x - 900) * 0.05 + 8 * Math.sin(x / 130), '#174f43'),
      birds(
        [
          [520, 560, 1.5],
          [590, 530, 1.1],
          [1250, 540, 1.3],
          [1312, 572, 0.9]
        ],
        '#2b5c74'
      )
    ].join('')
  },

  harvest() {
    const field = (x: number) => 880 + 18 * Math.sin(x / 260)
    const rows = Array.from({ length: 46 }, (_, index) => {
      const top = 40 + index * 38
      const low = 900 + (top - 900) * 3.4
      return `M${top} ${field(top).toFixed(0)}L${low.toFixed(0)} 1230`
    })
    const next = random(8)
    const meteors = Array.from({ length: 9 }, () => {
      const [x, y, length] = [1080 + next() * 680, 380 + next() * 300, 60 + next() * 130]
      const { fill, markup } = gradient([
        [0, '#fff', 0],
        [1, '#fff', 0.95]
      ])
      return `${markup}<path d="M${x} ${y}l${-length} ${length * 0.52}l3 2.6Z" fill="${fill}" transform="rotate(180 ${x - length / 2} ${y + length * 0.26})"/>`
    })
    const { fill, markup } = gradient(
      [
        [0.18, '#c8536b', 0],
        [0.42, '#8a3f73', 0.6],
        [0.66, '#2f2a66', 0.9],
        [1, '#0f1740', 0.97]
      ],
      { x2: 1, y2: 0 }
    )
    const tree = [
      [0, -118, 62],
      [-52, -92, 46],
      [50, -96, 48],
      [-24, -142, 42],
      [26, -150, 40],
      [-78, -70, 26],
      [76, -72, 28]
    ]
    return [
      sky([
        [0, '#f0a35e'],
        [0.4, '#fbd28b'],
        [0.7, '#fdeec2']
      ]),
      glow(300, 650, 620, '#fff6d2', 0.95),
      disc(300, 650, 84, '#fffbe9'),
      hill(edge({ seed: 51, y: 830, rise: 150, scale: 480, rough: 0.4 }), '#d98e5f'),
      hill(edge({ seed: 52, y: 880, rise: 120, scale: 420, rough: 0.4 }), '#b96d4e'),
      hill(field, '#e2a63f'),
      `<path d="${rows.join('')}" stroke="#b97a2a" stroke-width="9" opacity="0.65"/>`,
      `${markup}<rect x="-20" y="-20" width="1840" height="1240" fill="${fill}"/>`,
      stars(33, 620, { from: 760, depth: 760 }),
      ...meteors,
      `<g transform="translate(880 906)" fill="#2b1f33"><path d="M-9 6C-5-30-6-60-16-96L16-96C6-60 5-30 10 6Z"/>${tree.map(([x, y, r]) => disc(x, y, r, '#2b1f33')).join('')}</g>`,
      hill((x) => 1110 + 14 * Math.sin(x / 210), '#231a2d')
    ].join('')
  },

  autumn() {
    const far = edge({ seed: 61, y: 640, rise: 230, scale: 560, rough: 0.45, sharp: true })
    const shore = edge({ seed: 62, y: 800, rise: 120, scale: 480, rough: 0.35 })
    const colours = ['#8f3b2c', '#c2552d', '#e08a35', '#efb64c']
    const wooded = [
      peaks(far, '#c6b6c4', '#9c8fae', 5),
      mist(560, 230, '#f6dfc6', 0.85),
      hill(edge({ seed: 64, y: 740, rise: 120, scale: 420 }), '#a9614a'),
      crowns(shore, { seed: 22, count: 330, size: 30, depth: 60, colours }),
      wood((x) => shore(x) + 46, {
        seed: 23,
        count: 60,
        size: 96,
        fill: '#4a3340',
        where: (x) => (Math.abs(x - 900) > 300 ? 0.9 : 0.15)
      })
    ].join('')
    const geese = Array.from({ length: 15 }, (_, i) => {
      const side = i % 2 ? 1 : -1
      const row = Math.ceil(i / 2)
      return [800 - row * 32, 450 + side * row * 12 - row * 5, 0.9]
    })
    return [
      sky([
        [0, '#7d9fb8'],
        [0.32, '#d5d2c4'],
        [0.55, '#fbe2b8']
      ]),
      glow(1280, 520, 480, '#fff2cf', 0.85),
      wooded,
      `<clipPath id="lake"><rect x="-20" y="868" width="1840" height="400"/></clipPath>`,
      `<rect x="-20" y="868" width="1840" height="400" fill="#caa98c"/>`,
      `<g clip-path="url(#lake)"><g transform="translate(0 1736) scale(1 -1)" opacity="0.62">${wooded}</g></g>`,
      ripples(9, { top: 872, bottom: 1180, count: 300, colour: '#fbe6c6', alpha: 0.5 }),
      `<rect x="-20" y="864" width="1840" height="7" fill="#5a3a36" opacity="0.55"/>`,
      hill((x) => 1120 - Math.abs(x - 980) * 0.04 + 10 * Math.sin(x / 150), '#3a2630'),
      birds(geese, '#3f4a5e', 13)
    ].join('')
  },

  snowfall() {
    const rows: [string, number, number][] = [
      ['#9fb0c2', 640, 200],
      ['#8093aa', 740, 200],
      ['#627791', 840, 190]
    ]
    const ground = edge({ seed: 74, y: 990, rise: 110, scale: 520, rough: 0.3 })
    const next = random(77)
    const flakes = Array.from({ length: 520 }, () => {
      const [x, y, size] = [next() ** 0.6 * 1840 - 20, next() * 1200, next()]
      if (isText(x, y)) return ''
      return `<circle cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" r="${(1 + size ** 3 * 4.5).toFixed(1)}" opacity="${(0.4 + size * 0.5).toFixed(2)}"/>`
    })
    const house = (x: number, s: number) => {
      const y = ground(x) + 16
      return `<g transform="translate(${x} ${y}) scale(${s})"><rect x="-58" y="-62" width="116" height="66" fill="#33304a"/><path d="M-74-58L0-116L74-58Z" fill="#f2f5fa"/><rect x="30" y="-118" width="15" height="34" fill="#33304a"/><rect x="-38" y="-44" width="22" height="24" fill="#ffd27a"/><rect x="12" y="-44" width="22" height="24" fill="#ffd27a"/></g>`
    }
    return [
      sky([
        [0, '#51637d'],
        [0.5, '#b3bfcc'],
        [0.7, '#e4e2de']
      ]),
      ...rows.flatMap(([colour, y, rise], index) => [
        wood(edge({ seed: 70 + index, y, rise, scale: 480, rough: 0.38 }), {
          seed: 60 + index,
          count: 230,
          size: 46 + index * 16,
          fill: colour
        }),
        hill(edge({ seed: 70 + index, y, rise, scale: 480, rough: 0.38 }), colour),
        mist(y - 60, 240, '#dfe4e8', 0.75)
      ]),
      wood(ground, {
        seed: 67,
        count: 120,
        size: 190,
        fill: '#2b3c55',
        where: (x) => (x < 640 || x > 1560 ? 1 : 0.1)
      }),
      hill(ground, '#eef2f7'),
      glow(1260, ground(1260) - 20, 190, '#ffcf74', 0.55),
      house(1260, 1),
      house(1120, 0.72),
      house(1392, 0.8),
      hill(edge({ seed: 75, y: 1130, rise: 70, scale: 620, rough: 0.3 }), '#202c42'),
      `<g fill="#fff">${flakes.join('')}</g>`
    ].join('')
  }
}
