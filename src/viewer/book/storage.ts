/** What a reader's browser remembers. It may refuse, in private windows for one: then nothing is remembered. */
export function remembered(name: string): string {
  try {
    return localStorage.getItem(name) ?? ''
  } catch {
    return ''
  }
}

export function remember(name: string, value: string) {
  try {
    localStorage.setItem(name, value)
  } catch {
    // The book works all the same.
  }
}

export function forget(name: string) {
  try {
    localStorage.removeItem(name)
  } catch {
    // There was nothing to forget.
  }
}
