import type { SearchPage } from './blocks.ts'

/** The file in files/search that holds the words of a page and their places. Pages count from 1. */
export const searchTextFile = (pageNumber: number) => `text_position[${pageNumber}].js`

export const isSearchTextFile = (name: string) => /^text_position\[\d+\]\.js$/.test(name)

/** The search entry of a page without words. */
export const noSearchData = (): SearchPage => ({ index: -1 })

/** The first index after all that are in use. */
export const freeSearchIndex = (searchPages: SearchPage[]) =>
  Math.max(-1, ...searchPages.map(({ index }) => index)) + 1

/** Signs of scripts written without blanks: the words of a page have none between them either. */
export const UNSPACED = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\u3000-\u30ff\uff00-\uff9f]/u

/** What follows a hyphen that stands for a part left out, as in "Ein- und Ausgang". No longer word ends like that. */
export const AFTER_LEFT_OUT = /^(?:und|oder|bzw\.)(?!\S)/
