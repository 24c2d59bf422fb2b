/** A picture that can be drawn, and what frees its memory at once. */
export interface DecodedPicture {
  source: CanvasImageSource
  width: number
  height: number
  close(): void
}

/** Over the network the browser decodes beside the page; by file address only an image element may read the file. */
const canFetch = (address: string) => address.startsWith('blob:') || location.protocol.startsWith('http')

export async function decodePicture(address: string): Promise<DecodedPicture> {
  if (canFetch(address)) {
    const reply = await fetch(address)
    if (!reply.ok) throw new Error(`${address} can't be loaded (${reply.status}).`)
    const bitmap = await createImageBitmap(await reply.blob())
    return { source: bitmap, width: bitmap.width, height: bitmap.height, close: () => bitmap.close() }
  }
  const image = new Image()
  // Loaded is enough: drawing decodes it, and would do so again after decode().
  await new Promise((resolve, reject) => {
    image.onload = resolve
    image.onerror = () => reject(new Error(`${address} can't be loaded.`))
    image.src = address
  })
  return {
    source: image,
    width: image.naturalWidth,
    height: image.naturalHeight,
    close: () => (image.src = '')
  }
}
