/** How the pages from `pageNum1` to `pageNum2` are numbered in the book. Pages count from 1. */
export interface PageNumberRule {
  pageNum1: number
  pageNum2: number
  /** 0 text, 1 Arabic, 2 lower-case Roman, 3 upper-case Roman numbers, 4 several formats in one text. */
  ruleType: number
  /** The text, or for counting kinds the first number followed by "+". */
  showContent: string
}

const COUNTING_KINDS: Record<string, number> = { N: 1, r: 2, R: 3 }

const countingLetter = ({ ruleType }: PageNumberRule) =>
  Object.keys(COUNTING_KINDS).find((letter) => COUNTING_KINDS[letter] === ruleType)

export const isCounting = (rule: PageNumberRule) => countingLetter(rule) !== undefined

function writeRule(rule: PageNumberRule) {
  const { pageNum1, pageNum2, showContent } = rule
  const letter = countingLetter(rule)
  const pages = pageNum1 === pageNum2 ? pageNum1 : `${pageNum1}-${pageNum2}`
  return `${pages}:${letter ? `{${letter}+${showContent.replace('+', '')}}` : showContent};`
}

export const writePageNumberRules = (rules: PageNumberRule[]) => rules.map(writeRule).join('')

function readRule(piece: string): PageNumberRule {
  const [pages] = piece.split(':', 1)
  const caption = piece.slice(pages.length + 1)
  const [first, last = first] = pages.split('-', 2)
  const [, kind, start] = /^\{([NrR])\+(\d+)\}$/.exec(caption) ?? []
  return {
    pageNum1: Number(first),
    pageNum2: Number(last),
    ruleType: kind ? COUNTING_KINDS[kind] : 0,
    showContent: kind ? `${start}+` : caption
  }
}

/** Reads what a book stores: "1:Cover;2-9:{N+1};10-12:{R+1};". */
export const readPageNumberRules = (text: string) =>
  text
    .split(';')
    .filter((piece) => piece)
    .map(readRule)
