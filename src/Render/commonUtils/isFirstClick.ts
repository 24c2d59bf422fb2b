/** A double click counts once: its second half meets whatever the first has put under the pointer. */
export const isFirstClick = ({ detail }: MouseEvent) => detail < 2
