import { publicationMark } from './ofThisPublication.ts'

/** Loads the page anew when the server's own names the scripts of another publication. */
export async function giveWayToNewer() {
  if (!publicationMark) return
  // Asked for without conditions: a server may take a book that was published with an older clock for the one it knows.
  const reply = await fetch(location.href, { cache: 'reload' }).catch(() => undefined)
  const named = reply?.ok && /"javascript\/[^"?]+(\?\w+)?"/.exec(await reply.text())
  if (named && named[1] !== publicationMark) location.reload()
}

/**
 * Browsers keep the page too, in a frame even when the reader loads the page around it anew. So it looks once for a newer
 * one. After it was loaded anew it looks no more, so that it never goes in a circle, whatever stands in between.
 */
export function lookForNewer() {
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  if (visit && visit.type !== 'reload') void giveWayToNewer()
  // The back button may show the page as it was left.
  addEventListener('pageshow', ({ persisted }) => persisted && void giveWayToNewer())
}
