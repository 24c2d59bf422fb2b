import { bytesOf, dictionariesIn, Reference, type Value } from '../objects/values.ts'
import type { WrittenPdf } from '../objects/WrittenPdf.ts'

/**
 * Links may lead to a name or to a page's number, and both mean something else among the pages of other files. Gives a
 * function that has all links within a value lead to the page itself.
 */
export function directLinks(pdf: WrittenPdf, pageObjects: number[]) {
  const named = namedDestinations(pdf)
  const direct = (destination?: Value): Value => {
    const name = pdf.token(destination)
    const found = name ? named.get(bytesOf(name)) : destination
    const [page, ...view] = pdf.list(pdf.dictionary(found).get('D') ?? found)
    if (page instanceof Reference) return [page, ...view]
    const numbered = pageObjects[Number(page)]
    return numbered ? [new Reference(numbered), ...view] : 'null'
  }
  return (value: Value) => {
    for (const entries of dictionariesIn(value)) {
      const isLink = entries.get('Subtype') === '/Link' || entries.has('Title')
      const key = entries.get('S') === '/GoTo' ? 'D' : isLink ? 'Dest' : null
      if (key && entries.has(key)) entries.set(key, direct(entries.get(key)))
    }
  }
}

function namedDestinations(pdf: WrittenPdf) {
  const named = new Map<string, Value>()
  for (const [name, destination] of pdf.dictionary(pdf.root.get('Dests'))) {
    named.set(bytesOf(`/${name}`), destination)
  }
  // Going through a set reaches what is added meanwhile, and nothing twice.
  const nodes = new Set([pdf.dictionary(pdf.dictionary(pdf.root.get('Names')).get('Dests'))])
  for (const node of nodes) {
    for (const kid of pdf.list(node.get('Kids'))) nodes.add(pdf.dictionary(kid))
    const pairs = pdf.list(node.get('Names'))
    for (let at = 0; at + 1 < pairs.length; at += 2) named.set(bytesOf(pdf.token(pairs[at])), pairs[at + 1])
  }
  return named
}
