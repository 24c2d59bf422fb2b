import { fs } from './hostServices.ts'
import { sleep } from './sleep.ts'

const PATIENCE = 1000

/** For places that the user hasn't asked for: nobody waits for their disk. */
export const isAtHand = (place: string): Promise<boolean> =>
  Promise.race([fs.pathExists(place), sleep(PATIENCE).then(() => false)])
