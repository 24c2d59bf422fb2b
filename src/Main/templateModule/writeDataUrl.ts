import { replaceFile } from '../utils/index.ts'

/** Writes the picture that a Base64 data address holds. */
export const writeDataUrl = async (dataUrl: string, file: string) =>
  replaceFile(file, Buffer.from(dataUrl.slice(dataUrl.indexOf(',') + 1), 'base64'))
