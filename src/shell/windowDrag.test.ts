import { expect, test } from 'vitest'
import type { Edges } from '@share/bridge/wire.ts'
import { dragged } from './windowDrag.ts'

const from = { x: 100, y: 50, width: 1000, height: 700 }

test.each<[Edges, number, number, object]>([
  ['', 30, -20, { x: 130, y: 30 }],
  ['se', 40, 60, { width: 1040, height: 760 }],
  ['nw', 40, 60, { x: 140, y: 110, width: 960, height: 640 }],
  ['e', -500, 60, { width: 800 }],
  ['w', 500, 60, { x: 300, width: 800 }]
])('dragging "%s" by %i, %i keeps the other edges and the smallest size', (edges, dx, dy, changed) => {
  const pointer = { x: 5 + dx, y: 5 + dy }
  const smallest = { width: 800, height: 550 }
  expect(dragged(from, { x: 5, y: 5 }, pointer, edges, smallest)).toEqual({ ...from, ...changed })
})
