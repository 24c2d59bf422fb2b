/** A size as it was typed, if it holds nothing but digits. */
export const digitsOr = (text: string, otherwise: string) => (/^\d*$/.test(text) ? text : otherwise)
