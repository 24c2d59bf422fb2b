/** The list with the item at `from` taken out and put in again at `to`. */
export const moveItem = <Item>(list: Item[], from: number, to: number): Item[] =>
  list.toSpliced(from, 1).toSpliced(to, 0, list[from])
