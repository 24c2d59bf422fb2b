import { unzipSync } from 'fflate'

/**
 * Lies among the viewer's scripts, and holds what only some PDFs need: the tables of Chinese, Japanese and Korean
 * characters, the fonts of signs, and the decoders of rarer kinds of pictures.
 */
export const PDF_READER_DATA = 'pdf.data.zip'

/** The options that have the PDF reader take these from that file, which is loaded when it first asks. */
export function readerDataOptions(load: () => Promise<Uint8Array>) {
  let pack: Promise<Uint8Array> | undefined
  class BinaryDataFactory {
    async fetch({ filename }: { filename: string }) {
      pack ??= load().catch((error) => {
        pack = undefined
        throw error
      })
      const found = unzipSync(await pack, { filter: ({ name }) => name === filename })[filename]
      if (!found) throw new Error(`The PDF reader has no ${filename}.`)
      return found
    }
  }
  return { BinaryDataFactory, useWorkerFetch: false }
}
