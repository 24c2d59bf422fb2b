import { SCENES } from './scenes.ts'

const MONTHS: [name: string, scene: keyof typeof SCENES, ink: string, colour: string, text: string][] = [
  [
    'January',
    'winter',
    '#fff',
    '#6a86b5',
    'The year begins in blue. Towards nine the light reaches the highest ridge, and for ten minutes the snow is pink. Walk early, walk slowly, and carry something hot.'
  ],
  [
    'February',
    'winter',
    '#fff',
    '#a9b5d2',
    'Ice keeps a diary: every thaw and every hard night is written into the lake. The moon is bright enough to read a map by, and each week hands back a little more daylight.'
  ],
  [
    'March',
    'spring',
    '#fff',
    '#5f7f95',
    'Four seasons pass before lunch. Take the waterproof and trust the gaps between the clouds. Under the hedges the first green is already at work.'
  ],
  [
    'April',
    'spring',
    '#17362c',
    '#6fa27c',
    'Rain on one side, sun on the other: stand with your back to the light, and look for the bow. It is gone in minutes. The river will talk about it for days.'
  ],
  [
    'May',
    'summer',
    '#0f3448',
    '#e4768a',
    'The cliff path turns white, then yellow, then pink. Sit down for a while and the meadow stops noticing you. Bees first, then larks, then the sea.'
  ],
  [
    'June',
    'summer',
    '#0f3448',
    '#3f93b4',
    'The longest days hardly bother with night. Boats come home at ten, still in daylight. Leave your watch in the bag and go by the shadows.'
  ],
  [
    'July',
    'harvest',
    '#4a2413',
    '#e2a63f',
    'The barley has turned, and the afternoon stands still. The field has one tree, and the tree has one circle of shade. Come back at seven.'
  ],
  [
    'August',
    'harvest',
    '#fff',
    '#2f2a66',
    'Lie on your back, far from any lamp. Around the twelfth the earth crosses the dust of an old comet, and a clear night is full of meteors. Bring wishes.'
  ],
  [
    'September',
    'autumn',
    '#1f2a3a',
    '#c2552d',
    'The geese leave without a meeting. One calls, then all of them, and the sky is full of arithmetic. Take a jacket: you will carry it all day and need it at six.'
  ],
  [
    'October',
    'autumn',
    '#1f2a3a',
    '#efb64c',
    'For two weeks the hills burn without heat. The lake keeps a second copy, upside down, until the wind crosses it out. Go on the first still morning.'
  ],
  [
    'November',
    'snowfall',
    '#fff',
    '#627791',
    'Fog takes the far hills first, then the near ones, then the fence. What is left is close and clear: one branch, one drop, your own steps.'
  ],
  [
    'December',
    'snowfall',
    '#fff',
    '#2b3c55',
    'The first real snow falls at dusk, and everything else stops to listen. Down in the valley three windows light up. You know which one is yours.'
  ]
]

const FIRST_MONTH = 4

const picture = (scene: keyof typeof SCENES, half = 0) =>
  `<svg width="900" height="1200" viewBox="${half * 900} 0 900 1200">${SCENES[scene]()}</svg>`

const contents = MONTHS.map(
  ([name, , , colour], index) =>
    `<li><a href="#${name}"><i style="background:${colour}"></i>${name}<b>${index + FIRST_MONTH}</b></a></li>`
)

const months = MONTHS.map(
  ([name, scene, ink, , text], index) => `
    <section id="${name}" class="${index % 2 ? 'right' : 'left'}">${picture(scene, index % 2)}
      <div class="text" style="color:${ink}"><h2>${name}</h2><p>${text}</p></div>
      <div class="folio">${index + FIRST_MONTH}</div>
    </section>`
)

/** The sample book as a page to print: a cover, two pages of introduction, a page a month and the back. */
export const ALMANAC = `
  <section>${picture('cover')}
    <div class="text"><h1>The Year Outside</h1><p>An almanac of light and weather</p></div>
  </section>
  <section>${picture('paper')}
    <div class="text"><h2>Before you set out</h2>
      <p>This small book walks through one year in six landscapes, with two months to a view.</p>
      <p>Turn a page by its corner. Come closer, search for a word, or go straight to your own month: every name in the contents is a link.</p>
      <p>When you have seen enough, change it. The colours, the background and the buttons around these pages are yours to try, and nothing you do here can break the sample.</p>
    </div>
  </section>
  <section>${picture('paper', 1)}<div class="text"><h2>Contents</h2><ol>${contents.join('')}</ol></div></section>
  ${months.join('')}
  <section><div class="back">${picture('cover')}</div>
    <div class="text"><p>A sample book, written and drawn for Folionix.</p></div>
  </section>`
