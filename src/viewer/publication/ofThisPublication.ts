const script = globalThis.document?.currentScript as HTMLScriptElement | null | undefined

/**
 * What a publication puts behind the addresses in its page, and so behind the one of this script. The live preview and
 * books that are opened by file address have none: there nothing is kept.
 */
export const publicationMark = /^http[^?]+(\?\w+)$/.exec(script?.src ?? '')?.[1] ?? ''

/** The address of one of the book's own files, under which no browser has kept that of an older publication. */
export const ofThisPublication = (address: string) =>
  address.replace(/^(?:\.\/)?(?:files|javascript|style)\/[^?#]+(?=#|$)/, `$&${publicationMark}`)
