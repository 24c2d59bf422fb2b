import { parse } from 'csv-parse/browser/esm/sync'
import type { NewReader } from './readers.ts'

const BYTE_ORDER_MARK = [0xef, 0xbb, 0xbf]

/** Spreadsheets on Chinese systems write GBK, which is next to never valid UTF-8. */
function decode(bytes: Uint8Array): string {
  const isMarked = BYTE_ORDER_MARK.every((byte, index) => bytes[index] === byte)
  try {
    return new TextDecoder('utf-8', { fatal: !isMarked }).decode(bytes)
  } catch {
    return new TextDecoder('gbk').decode(bytes)
  }
}

/** The readers of a CSV file: below a header, a name and a password in each row. */
export const readReaderCsv = (bytes: Uint8Array): NewReader[] =>
  parse(decode(bytes), {
    record_delimiter: ['\r\n', '\n', '\r'],
    relax_column_count: true,
    relax_quotes: true
  })
    .slice(1)
    .map(([userName = '', password = '']) => ({ userName, password }))
