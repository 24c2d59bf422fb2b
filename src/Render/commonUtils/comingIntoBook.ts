import { sleep } from './sleep.ts'

/** What is being made or copied for the open book, or changes its pages. Leaving the book now would lose it. */
const coming = new Set<Promise<unknown>>()

/** Whoever waits for the result gives it to the book at once. */
export function comingIntoBook<T>(work: Promise<T>): Promise<T> {
  coming.add(work)
  const forget = () => setTimeout(() => coming.delete(work))
  work.then(forget, forget)
  return work
}

export const isMoreComing = () => coming.size > 0

export async function untilAllCame() {
  while (isMoreComing()) await sleep(50)
}
