import { existsSync } from 'node:fs'
import { dirname } from 'node:path'

/** A folder that is yet to be made will lie on the disk of the one above it. */
export const nearestExisting = (place: string): string =>
  existsSync(place) || dirname(place) === place ? place : nearestExisting(dirname(place))
