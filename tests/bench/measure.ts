export const RUNS = 3

/** The best of some runs in seconds: what the work takes when nothing else is in its way. */
export async function seconds(work: () => unknown, prepare: () => unknown = () => {}): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) {
    await prepare()
    const start = performance.now()
    await work()
    times.push((performance.now() - start) / 1000)
  }
  return Math.min(...times)
}

/** One line; with the time of a peer at the same work, their ratio too. */
export function report(what: string, time: number, peer?: { name: string; time: number }) {
  const against = peer
    ? `, ${(time / peer.time).toFixed(2)} times ${peer.name} (${peer.time.toFixed(2)} s)`
    : ''
  console.log(`  ${what}: ${time.toFixed(2)} s${against}`)
}
