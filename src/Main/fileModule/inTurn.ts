import { limit } from '../utils/index.ts'

/**
 * A hurried user saves twice at once. A save also reads the working book, which page operations change
 * and opening another one replaces.
 */
export const inTurn = limit(1)
