/** What happens to the requests of our pages, and of the frames in them, before they leave. */
import { existsSync } from 'node:fs'
import { pathToFileURL } from 'node:url'
import type { Protocol as DevTools } from 'devtools-protocol'
import { LoopbackServer, type EndpointHandler } from './loopbackServer.ts'
import type { Session } from './protocol.ts'

type Paused = DevTools.Fetch.RequestPausedEvent

export class RequestRules {
  private readonly server = new LoopbackServer()
  private readonly endpoints = new Map<string, EndpointHandler>()
  private movedParts: string[] = []
  private placeOf = (address: string) => address

  /** Requests to any host are answered here when their path ends in one of these names. */
  redirectEndpoints(names: string[], handler: EndpointHandler) {
    for (const name of names) this.endpoints.set(name, handler)
  }

  /** Local files whose address has one of these parts in it come from the path that `placeOf` gives. */
  moveFiles(parts: string[], placeOf: (address: string) => string) {
    this.movedParts = parts
    this.placeOf = placeOf
  }

  patterns(): DevTools.Fetch.RequestPattern[] {
    const endpoints = [...this.endpoints.keys()].flatMap((name) => [`*://*/${name}`, `*://*/${name}\\?*`])
    const files = this.movedParts.map((part) => `file://*${part}*`)
    return [...endpoints, ...files].map((urlPattern) => ({ urlPattern }))
  }

  async apply(session: Session, { requestId, request: { url } }: Paused) {
    if (url.startsWith('file:') && this.movedParts.some((part) => url.includes(part))) {
      const place = this.placeOf(url)
      if (!existsSync(place)) return fulfil(session, requestId, 'File not found', 404)
      return session.send('Fetch.continueRequest', { requestId, url: pathToFileURL(place).href })
    }
    const handler = this.endpoints.get(url.split('?')[0].split('/').pop()!)
    const address = handler && (await this.server.addressFor(url, handler))
    return session.send('Fetch.continueRequest', { requestId, url: address })
  }
}

export const fulfil = (session: Session, requestId: string, text: string, responseCode = 200) =>
  session.send('Fetch.fulfillRequest', {
    requestId,
    responseCode,
    responseHeaders: [{ name: 'Access-Control-Allow-Origin', value: '*' }],
    body: Buffer.from(text).toString('base64')
  })
