import { safeAddress } from '../../../book/addresses.ts'

/** What is said, when it can be read: by file address, browsers keep text files to themselves. */
export async function readCaption(file: string): Promise<string> {
  const address = safeAddress(file)
  if (!address || !location.protocol.startsWith('http')) return ''
  try {
    const reply = await fetch(address)
    return reply.ok ? (await reply.text()).trim() : ''
  } catch {
    return ''
  }
}
