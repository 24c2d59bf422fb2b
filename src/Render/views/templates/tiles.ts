/** One choice of a picture list. */
export interface Tile {
  key: string
  title: string
  /** The picture's address; empty when there is none. */
  background: string
  /** Shown while the pointer rests on the picture. */
  tip?: string
}

/** The search text is a pattern. One that is none, as while a bracket is still open, is looked for as it stands. */
export function searchTiles(tiles: Tile[], search: string): Tile[] {
  try {
    const pattern = new RegExp(search, 'i')
    return tiles.filter(({ title }) => pattern.test(title))
  } catch {
    return tiles.filter(({ title }) => title.toLowerCase().includes(search.toLowerCase()))
  }
}
