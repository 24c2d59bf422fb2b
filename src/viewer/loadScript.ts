const loaded = new Map<string, Promise<void>>()

/** For scripts that do something lasting, whoever needs them first. */
export function loadOnce(address: string): Promise<void> {
  const loading = loaded.get(address) ?? loadScript(address)
  loaded.set(address, loading)
  loading.catch(() => loaded.delete(address))
  return loading
}

/** Data files are scripts, since a book opened by file address may read nothing else. */
export function loadScript(address: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const script = document.createElement('script')
    script.src = address
    script.onload = () => {
      script.remove()
      resolve()
    }
    script.onerror = () => {
      script.remove()
      reject(new Error(`${address} can't be loaded.`))
    }
    document.head.append(script)
  })
}
