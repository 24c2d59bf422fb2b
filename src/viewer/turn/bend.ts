import { clamp, distance, type Point } from './geometry.ts'

/**
 * A leaf in its own measure: x runs from the spine (0) to the free edge (`width`), y along the spine. A turned leaf
 * lies at negative x.
 */
export interface Leaf {
  width: number
  height: number
}

/** A line across the leaf: `t` on the flat leaf, where it lies seen from above, and how high it floats. */
export interface Crease {
  t: number
  at: number
  height: number
}

/** Paper bends only along parallel lines. `axis` points across them, away from the part that still lies flat. */
export interface Bend {
  axis: Point
  creases: Crease[]
}

export const along = ({ axis }: Bend, point: Point) => point.x * axis.x + point.y * axis.y

const ARC_STEPS = 14
const BOARD_STEPS = 24

const corners = ({ width, height }: Leaf): Point[] => [
  { x: 0, y: 0 },
  { x: width, y: 0 },
  { x: width, y: height },
  { x: 0, y: height }
]

/** The spine holds the leaf: no point can come farther from either end of the spine than it is on the flat leaf. */
export function withinReach(leaf: Leaf, held: Point, wanted: Point): Point {
  const ends = [
    { x: 0, y: 0 },
    { x: 0, y: leaf.height }
  ]
  let point = wanted
  // Two rounds settle the rare case where one end's limit pushes the point past the other's.
  for (let round = 0; round < 2; round++) {
    for (const end of ends) {
      const reach = distance(end, held)
      const away = distance(end, point)
      if (away > reach) {
        const share = reach / away
        point = { x: end.x + (point.x - end.x) * share, y: end.y + (point.y - end.y) * share }
      }
    }
  }
  return point
}

/** Paper picked up at `held` and brought to `at`: flat, then rolled over a cylinder, then lying on its face. */
export function curl(leaf: Leaf, held: Point, at: Point, largestRadius: number): Bend | null {
  const lifted = distance(at, held)
  if (lifted < 0.5) return null
  const axis = { x: (held.x - at.x) / lifted, y: (held.y - at.y) / lifted }
  const measure = (point: Point) => point.x * axis.x + point.y * axis.y
  const middle = (measure(held) + measure(at)) / 2
  const spine = Math.max(0, leaf.height * axis.y)
  // The roll takes paper on both sides of the fold: it must fit between the spine and the held point.
  const radius = clamp(
    Math.min(largestRadius, lifted * 0.28, (2 * (middle - spine)) / Math.PI),
    0.5,
    Infinity
  )
  const start = middle - (Math.PI * radius) / 2
  const end = Math.max(...corners(leaf).map(measure))
  const creases: Crease[] = []
  for (let step = 0; step <= ARC_STEPS; step++) {
    const angle = (Math.PI * step) / ARC_STEPS
    creases.push({
      t: start + angle * radius,
      at: start + Math.sin(angle) * radius,
      height: radius * (1 - Math.cos(angle))
    })
  }
  const top = creases[ARC_STEPS]
  if (end > top.t) creases.push({ t: end, at: top.at - (end - top.t), height: top.height })
  return { axis, creases }
}

/** A stiff board turning about the spine; `at` is where its free edge is seen. */
export function board(leaf: Leaf, at: Point): Bend {
  const cosine = clamp(at.x / leaf.width, -1, 1)
  const sine = Math.sqrt(1 - cosine * cosine)
  const creases: Crease[] = []
  for (let step = 0; step <= BOARD_STEPS; step++) {
    const t = (leaf.width * step) / BOARD_STEPS
    creases.push({ t, at: t * cosine, height: t * sine })
  }
  return { axis: { x: 1, y: 0 }, creases }
}
