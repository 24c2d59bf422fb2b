const CJK = '\\u2e80-\\u9fff\\uac00-\\ud7af\\uff00-\\uffef'
/** Words with the blanks after them; scripts without blanks may break after each sign. */
const PIECES = new RegExp(`[${CJK}]|[^\\s${CJK}]+\\s*|\\s+`, 'g')

/** Breaks a text between words, and inside those that are longer than a line. */
export function breakLines(text: string, width: number, measure: (line: string) => number): string[] {
  return text.split('\n').flatMap((paragraph) => {
    const lines: string[] = []
    let line = ''
    for (const piece of paragraph.match(PIECES) ?? []) {
      if (line && measure((line + piece).trimEnd()) > width) {
        lines.push(line.trimEnd())
        line = ''
      }
      line += piece
      while (line.length > 1 && measure(line.trimEnd()) > width) {
        let end = line.length - 1
        while (end > 1 && measure(line.slice(0, end)) > width) end--
        lines.push(line.slice(0, end))
        line = line.slice(end)
      }
    }
    return [...lines, line.trimEnd()]
  })
}
