/**
 * Does jobs whose results are taken in their order: with each, the next ones are begun, up to `most` at a time. What a
 * job throws is told when its result is taken.
 */
export function beginAhead<Result>(count: number, most: number, begin: (index: number) => Promise<Result>) {
  const underWay = new Map<number, Promise<Result>>()
  let begun = 0
  return (index: number): Promise<Result> => {
    for (; begun < Math.min(count, index + most); begun++) {
      const job = begin(begun)
      job.catch(() => {})
      underWay.set(begun, job)
    }
    const result = underWay.get(index)!
    underWay.delete(index)
    return result
  }
}
