const NAMED_AT_MOST = 6

/** The first names of a list that may be long, each once. */
export function shortList(names: string[]) {
  const different = [...new Set(names)]
  return different.slice(0, NAMED_AT_MOST).join(', ') + (different.length > NAMED_AT_MOST ? ' …' : '')
}
