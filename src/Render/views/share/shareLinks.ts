import { getVersionWebsite } from '@render/commonUtils/webLinks.ts'

const withQuery = (page: string, query: Record<string, string>) =>
  `${page}?${Object.entries(query)
    .map(([key, value]) => `${key}=${encodeURIComponent(value.toWellFormed())}`)
    .join('&')}`

/** The pages on which the networks take a book, in the order of their buttons. */
export function shareLinks(address: string, title: string, cover: string) {
  const site = getVersionWebsite()
  return {
    Facebook: withQuery(site.sharefacebook, { u: address, t: title, picture: cover }),
    LinkedIn: withQuery(site.sharelinkedin, { url: address }),
    Twitter: withQuery(site.sharetwitter, { status: address, t: title })
  }
}
