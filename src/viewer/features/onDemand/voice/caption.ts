import { safeAddress } from '@viewer/book/addresses.ts'
import { element } from '@viewer/dom.ts'

/** What is said on a page, or nothing when it has no text. */
export async function caption(file: string): Promise<HTMLElement | null> {
  const address = safeAddress(file)
  if (!address) return null
  // By file address nobody may read a text file; but a frame shows it, and one in a sandbox never offers to save it.
  if (location.protocol === 'file:') return element('iframe', { src: address, sandbox: '', tabindex: -1 })
  try {
    const reply = await fetch(address)
    const text = reply.ok ? (await reply.text()).trim() : ''
    return text ? element('p', {}, text) : null
  } catch {
    return null
  }
}
