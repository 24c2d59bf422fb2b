import { crc32 } from 'node:zlib'

/** Takes the place of buffer-crc32 in the build: the runtime's own checksum is many times as fast. */
export const unsigned = (data: Buffer, start = 0) => crc32(data, start)
