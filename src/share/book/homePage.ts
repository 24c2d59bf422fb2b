/** With "%5%" for the home address, a book begins at that page; 0 for any other address. */
export const homePageOf = (homeUrl: string) => Number(/^%(\d+)%$/.exec(homeUrl.trim())?.[1] ?? 0)
