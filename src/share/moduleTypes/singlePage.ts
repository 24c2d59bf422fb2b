/** What the converter tells of each PDF of one page as soon as it has written it, so that the next step can begin. */
export interface SinglePage {
  name: string
  /** In whole points. */
  w: number
  h: number
  /** Ghostscript would spoil it without a word. */
  isUnfit: boolean
}

const MARK = 'page:'

export const singlePageLine = (page: SinglePage) => `${MARK}${JSON.stringify(page)}\n`

/** Takes the converter's output piece by piece; a piece may end within a line. */
export function singlePageReader(onPage: (page: SinglePage) => void) {
  let unfinished = ''
  return (chunk: string) => {
    const lines = (unfinished + chunk).split('\n')
    unfinished = lines.pop()!
    for (const line of lines) if (line.startsWith(MARK)) onPage(JSON.parse(line.slice(MARK.length)))
  }
}
