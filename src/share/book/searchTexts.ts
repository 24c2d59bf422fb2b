/** The file in files/search that holds the words of a page and their places. Pages count from 1. */
export const searchTextFile = (pageNumber: number) => `text_position[${pageNumber}].js`

export const isSearchTextFile = (name: string) => /^text_position\[\d+\]\.js$/.test(name)
