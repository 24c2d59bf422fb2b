import { boundedReply } from '@share/online/boundedReply.ts'

type RequestHook = (address: URL, headers: Headers) => Promise<void>

const hooks = new Set<RequestHook>()

/** The hook may add headers to every request before it leaves. */
export const addRequestHook = (hook: RequestHook) => void hooks.add(hook)

/** The window's way to ask a web service. */
export async function httpRequest(address: string, options: RequestInit = {}) {
  const headers = new Headers(options.headers)
  for (const hook of hooks) await hook(new URL(address), headers)
  return boundedReply(await fetch(address, { ...options, headers }))
}
