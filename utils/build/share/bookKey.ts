/** The key that books are written and read with: the same in the program, the viewer and the tests. */
export const BOOK_KEY = process.env.FOLIONIX_BOOK_KEY ?? 'leaf-by-leaf-7d41'
