/** An address as the book keeps it. */
export function splitAddress(address: string) {
  const urlHead = /^[a-z][a-z\d+.-]*:(?:\/\/)?/i.exec(address)?.[0] ?? ''
  return { urlHead, url: address.slice(urlHead.length) }
}
