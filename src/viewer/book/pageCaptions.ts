interface CaptionRule {
  from: number
  to: number
  caption: string
}

const RULE = /^\s*(\d+)(?:\s*-\s*(\d+))?\s*:(.*)$/s
const COUNTER = /\{([NrR])\+(-?\d+)\}/g
const ROMAN: [number, string][] = [
  [1000, 'm'],
  [900, 'cm'],
  [500, 'd'],
  [400, 'cd'],
  [100, 'c'],
  [90, 'xc'],
  [50, 'l'],
  [40, 'xl'],
  [10, 'x'],
  [9, 'ix'],
  [5, 'v'],
  [4, 'iv'],
  [1, 'i']
]

export function toRoman(number: number): string {
  let text = ''
  for (const [value, digits] of ROMAN) {
    for (; number >= value; number -= value) text += digits
  }
  return text
}

/** Reads rules such as "1-4:{r+1};5-1000:{N+1};", from which pages get other captions than their number. */
export function pageCaptions(rules: string): (page: number) => string {
  const parsed = rules.split(';').flatMap((text): CaptionRule[] => {
    const match = RULE.exec(text)
    return match ? [{ from: Number(match[1]), to: Number(match[2] ?? match[1]), caption: match[3] }] : []
  })
  return (page) => {
    const rule = parsed.find(({ from, to }) => page >= from && page <= to)
    if (!rule) return String(page)
    return rule.caption.replace(COUNTER, (_, kind: string, first: string) => {
      const number = page - rule.from + Number(first)
      if (kind === 'N' || number < 1) return String(number)
      return kind === 'r' ? toRoman(number) : toRoman(number).toUpperCase()
    })
  }
}
