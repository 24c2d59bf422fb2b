/** A line much shorter than the longest one ends its paragraph. */
const SHORT = 0.75

/** Joins the lines of a page to paragraphs that flow at any size. */
export function toParagraphs(text: string): string[] {
  const lines = text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
  const longest = Math.max(...lines.map((line) => line.length), 1)
  const paragraphs: string[] = []
  let isEnded = true
  for (const line of lines) {
    if (isEnded) paragraphs.push(line)
    else {
      const before = paragraphs.pop()!
      // A word that was parted at the end of its line.
      const isParted = /\p{Ll}-$/u.test(before) && /^\p{Ll}/u.test(line)
      paragraphs.push(isParted ? before.slice(0, -1) + line : `${before} ${line}`)
    }
    isEnded = line.length < longest * SHORT
  }
  return paragraphs
}
