/** The Chinese interface calls the first page so. */
const FIRST_PAGE = /^%first page%$/i

/** With "%5%" for the home address, a book begins at that page; 0 for any other address. */
export function homePageOf(homeUrl: string) {
  const home = homeUrl.trim()
  return FIRST_PAGE.test(home) ? 1 : Number(/^%(\d+)%$/.exec(home)?.[1] ?? 0)
}
