/** The capital letter that stands on a key, also under a Russian or Arabic layout, where the key writes another. */
export const letterOfKey = ({ keyCode }: KeyboardEvent) => String.fromCharCode(keyCode)
