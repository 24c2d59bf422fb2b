import { fs } from './hostServices.ts'

const PATIENCE = 1000

/** For places that the user hasn't asked for: nobody waits for their disk. A busy program is no slow disk. */
export const isAtHand = (place: string): Promise<boolean> => fs.pathExists(place, PATIENCE)
