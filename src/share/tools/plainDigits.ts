/** Arabic, Persian and East Asian keyboards have digits of their own; each row of them begins at a multiple of 16. */
export const plainDigits = (typed: string) =>
  typed.replace(/[\u0660-\u0669\u06f0-\u06f9\uff10-\uff19]/g, (digit) => String(digit.charCodeAt(0) % 16))
