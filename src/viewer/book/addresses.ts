import { SAFE_SCHEMES } from '@share/misc/addresses.ts'

/** An address from a book that may be opened: web, mail and phone, or a file beside the book. Anything else is nothing. */
export function safeAddress(address: string): string | null {
  const trimmed = address.trim()
  if (!trimmed) return null
  try {
    // Read as the browser will read it: it skips line breaks inside a scheme, for one.
    return SAFE_SCHEMES.includes(new URL(trimmed, 'https://book.invalid/').protocol) ? trimmed : null
  } catch {
    return null
  }
}

export function openAddress(address: string, target: 'Blank' | 'Self') {
  const safe = safeAddress(address)
  if (!safe) return
  if (target === 'Self' || /^(mailto|tel):/i.test(safe)) location.assign(safe)
  else window.open(safe, '_blank', 'noopener')
}
