import { limit } from '@share/tools/limit.ts'

/**
 * During a page operation the book's files are ahead of the store. A save takes from both, so it waits for its turn:
 * otherwise the project would hold the old pages with the new order of their links and texts.
 */
export const oneAtATime = limit(1)
