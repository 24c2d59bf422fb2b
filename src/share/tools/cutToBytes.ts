/** As much of a text's beginning as takes no more than `most` bytes. No character is cut in two. */
export function cutToBytes(text: string, most: number): string {
  const { read } = new TextEncoder().encodeInto(text, new Uint8Array(most))
  return text.slice(0, read)
}
