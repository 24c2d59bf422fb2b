const [LENGTH, RUN_SIZE] = [4, 12]

const read = (table: Buffer, at: number) => (at + LENGTH <= table.length ? table.readUInt32BE(at) : 0)

/** Where in the film the samples of a track lie, chunk by chunk. */
export function* placesOfSamples(tableOf: (kind: string) => Buffer | undefined) {
  const [sizes, runs, small, large] = ['stsz', 'stsc', 'stco', 'co64'].map(tableOf)
  const chunks = (large ?? small)?.subarray(8)
  if (!sizes || !runs || !chunks) return
  const sizeOfAll = read(sizes, 4)
  const width = large ? 8 : 4
  let [run, sample] = [8, 12]
  for (let chunk = 0; (chunk + 1) * width <= chunks.length; chunk++) {
    // Each run says from which chunk on it counts, and how many samples a chunk has.
    if (read(runs, run + RUN_SIZE) === chunk + 1) run += RUN_SIZE
    const count = read(runs, run + LENGTH)
    let size = sizeOfAll * count
    const end = Math.min(sample + count * LENGTH, sizes.length)
    for (; !sizeOfAll && sample < end; sample += LENGTH) size += read(sizes, sample)
    const start = large ? Number(chunks.readBigUInt64BE(chunk * width)) : chunks.readUInt32BE(chunk * width)
    yield { start, end: start + size }
  }
}
