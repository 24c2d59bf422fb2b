import { publicationMark } from './ofThisPublication.ts'

/**
 * Browsers keep the page too, in a frame even when the reader loads the page around it anew. So each page asks the
 * server once for itself, and gives way when that names the scripts of another publication. A page that was loaded anew
 * came from the server, and asks no more: whatever stands in between, this never goes in a circle.
 */
export async function lookForNewer() {
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  if (!publicationMark || !visit || visit.type === 'reload') return
  const reply = await fetch(location.href, { cache: 'no-cache' })
  const named = reply.ok && /"javascript\/[^"?]+(\?\w+)?"/.exec(await reply.text())
  if (named && named[1] !== publicationMark) location.reload()
}
