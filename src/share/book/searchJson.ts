/** Readers of the search files take a value up to its next quotation mark, and know no escape but \uXXXX. */
export const searchJson = (value: unknown) =>
  JSON.stringify(value).replace(
    /\\(["\\bfnrt])/g,
    (_, escaped: string) => `\\u${ESCAPED[escaped].charCodeAt(0).toString(16).padStart(4, '0')}`
  )

const ESCAPED: Record<string, string> = { '"': '"', '\\': '\\', b: '\b', f: '\f', n: '\n', r: '\r', t: '\t' }
