/** A paper size in millimetres. */
interface PrintSize {
  name: string
  w: number
  h: number
}

/** The series A, B and C: each size is the one before it, halved and rounded down. */
const series = (name: string, sizes: [number, number][]): PrintSize[] =>
  sizes.map(([w, h], index) => ({ name: `${name}${index}`, w, h }))

const kind = (name: string, ...sizes: [number, number][]): PrintSize[] =>
  sizes.map(([w, h]) => ({ name, w, h }))

// prettier-ignore
const BOOK_SIZES: PrintSize[] = [
  ...kind('brochure spread', [420, 285]),
  ...kind('single-sided brochure page', [210, 285]),
  ...kind('food and drink menu', [215, 285]),
  ...kind('direct-mail leaflet', [210, 285]),
  ...series('A', [
    [841, 1189], [594, 841], [420, 594], [297, 420], [210, 297], [148, 210],
    [105, 148], [74, 105], [52, 74], [37, 52], [26, 37]
  ]),
  ...series('B', [
    [1000, 1414], [707, 1000], [500, 707], [353, 500], [250, 353], [176, 250],
    [125, 176], [88, 125], [62, 88], [44, 62], [31, 44]
  ]),
  ...series('C', [
    [917, 1297], [648, 917], [458, 648], [324, 458], [229, 324], [162, 229],
    [114, 162], [81, 114], [57, 81], [40, 57], [28, 40]
  ]),
  ...kind('standard sheet', [787, 1092], [520, 760], [385, 760], [380, 520], [362, 390], [260, 370], [360, 370]),
  ...kind('large sheet', [889, 1193], [584, 863], [384, 863], [430, 584], [387, 422], [285, 420])
]

/** Printed matter that isn't bound, so that its proportions say nothing about a spread. */
// prettier-ignore
const OTHER_SIZES: PrintSize[] = [
  ...kind('business card', [90, 54], [90, 55], [50, 90], [54, 85], [85, 54], [90, 50]),
  ...kind('poster', [130, 180], [190, 250], [420, 570], [500, 700], [600, 900], [700, 1000], [420, 570], [500, 700]),
  ...kind('folded leaflet', [285, 210]),
  ...kind('X-banner stand', [600, 1600], [800, 1800], [1200, 2000]),
  ...kind('roll-up banner', [800, 2000], [1200, 2000], [1000, 2000]),
  ...kind('work badge', [85.5, 54]),
  ...kind('letter paper', [185, 260]),
  ...kind('envelope', [220, 110], [230, 158], [320, 228], [220, 110], [114, 162]),
  ...kind('note paper', [210, 285], [185, 260]),
  ...kind('chip card', [85, 54]),
  ...kind('table flag', [210, 140]),
  ...kind('upright flag', [750, 1500]),
  ...kind('hanging flag', [376, 265], [540, 380]),
  ...kind('company flag', [960, 640], [1440, 960]),
  ...kind('coupon', [215, 95]),
  ...kind('invitation', [140, 210]),
  ...kind('membership card', [90, 50]),
  ...kind('ticket', [200, 80]),
  ...kind('document folder', [220, 305])
]

export const printStandar = {
  sizes: [...BOOK_SIZES, ...OTHER_SIZES],
  ignore: [...new Set(OTHER_SIZES.map(({ name }) => name))]
}
