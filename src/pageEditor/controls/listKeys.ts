import { clamp } from '../work/boxes.ts'

const STEPS: Record<string, number> = {
  ArrowUp: -1,
  ArrowDown: 1,
  PageUp: -10,
  PageDown: 10,
  Home: -Infinity,
  End: Infinity
}

/** The entry of a list that a key leads to, if it is one of a list's keys. */
export function entryByKey(event: KeyboardEvent, current: number, count: number): number | undefined {
  const step = STEPS[event.key]
  if (!step) return undefined
  event.preventDefault()
  return clamp(current + step, 0, count - 1)
}
