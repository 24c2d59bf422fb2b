import { sleep } from './sleep.ts'

/** What is being made or copied for the open book. Leaving the book now would lose it. */
const coming = new Set<Promise<unknown>>()

/** Whoever waits for the file gives it to the book at once. */
export function comingFile<T>(file: Promise<T>): Promise<T> {
  coming.add(file)
  const forget = () => setTimeout(() => coming.delete(file))
  file.then(forget, forget)
  return file
}

export const areFilesComing = () => coming.size > 0

export async function untilFilesCame() {
  while (areFilesComing()) await sleep(50)
}
