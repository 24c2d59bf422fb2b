import { open } from 'node:fs/promises'

/** Reads files into memory that is used again: the system takes long to hand out fresh one. */
export class ReadMemory {
  private readonly own = new WeakSet<ArrayBufferLike>()
  private readonly idle: ArrayBuffer[] = []

  constructor(private readonly largestFile: number) {}

  async read(place: string): Promise<Buffer> {
    const buffer = Buffer.from(this.idle.pop() ?? Buffer.allocUnsafeSlow(this.largestFile).buffer)
    this.own.add(buffer.buffer)
    const file = await open(place)
    try {
      let size = 0
      for (let bytesRead = -1; bytesRead && size < buffer.length; size += bytesRead)
        ({ bytesRead } = await file.read(buffer, size))
      return buffer.subarray(0, size)
    } finally {
      await file.close()
    }
  }

  /** For the whole content of a file; anything else is let pass. */
  giveBack({ buffer }: Buffer) {
    if (buffer instanceof ArrayBuffer && this.own.has(buffer)) this.idle.push(buffer)
  }

  /** At the end: the collector would let it lie for long. */
  free() {
    for (const buffer of this.idle.splice(0)) buffer.transfer(0)
  }
}
