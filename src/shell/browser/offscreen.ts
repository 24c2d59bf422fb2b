/** Pages that are never shown, for taking pictures of them. A hidden window of the visible browser draws nothing. */
import { mkdtempSync, rmSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { launchBrowser } from './launch.ts'
import { navigate, takePicture } from './pageCommands.ts'
import type { Protocol, Session } from './protocol.ts'
import type { RequestRules } from './requests.ts'
import type { Rect } from '@share/moduleTypes/rect.ts'

const PIECE_SIZE = 8 * 1024 * 1024

/** A browser of its own, which runs while such a page is open. */
export class OffscreenBrowser {
  private protocol?: Protocol
  private ended = Promise.resolve()
  private openPages = 0

  constructor(private readonly rules: RequestRules) {}

  async openPage(width: number, height: number): Promise<OffscreenPage> {
    this.openPages++
    this.protocol ??= this.launch()
    const { protocol, ended } = this
    const { targetId } = await protocol.browser.send('Target.createTarget', {
      url: 'about:blank',
      // A page behind another can't be taken a picture of.
      newWindow: true
    })
    const { sessionId } = await protocol.browser.send('Target.attachToTarget', { targetId, flatten: true })
    const page = new OffscreenPage(protocol.session(sessionId), () =>
      this.closePage(protocol, targetId, ended)
    )
    await page.prepare(this.rules, width, height)
    return page
  }

  private launch() {
    const profile = mkdtempSync(path.join(os.tmpdir(), 'offscreen-'))
    let end = () => {}
    this.ended = new Promise((resolve) => (end = resolve))
    const protocol = launchBrowser(profile, ['--headless', 'about:blank'], () => {
      // The next one may be running already.
      if (this.protocol === protocol) this.protocol = undefined
      rmSync(profile, { recursive: true, force: true, maxRetries: 5 })
      end()
    })
    return protocol
  }

  private async closePage({ browser }: Protocol, targetId: string, ended: Promise<void>) {
    if (--this.openPages) {
      await browser.send('Target.closeTarget', { targetId }).catch(() => {})
      return
    }
    this.protocol = undefined
    browser.send('Browser.close').catch(() => {})
    await ended
  }
}

export class OffscreenPage {
  private consoleListener: (text: string) => void = () => {}
  private closed = false
  private size = { width: 0, height: 0 }

  constructor(
    private readonly page: Session,
    private readonly onClose: () => Promise<void>
  ) {}

  async prepare(rules: RequestRules, width: number, height: number) {
    const { page } = this
    page.on('Runtime.consoleAPICalled', ({ args }) => this.consoleListener(String(args[0]?.value ?? '')))
    page.on('Fetch.requestPaused', (paused) => void rules.apply(page, paused).catch(() => {}))
    const patterns = rules.patterns()
    if (patterns.length) await page.send('Fetch.enable', { patterns })
    await Promise.all([
      page.send('Page.enable'),
      page.send('Runtime.enable'),
      this.setContentSize(width, height)
    ])
  }

  /** Resolves when the page has loaded. */
  async load(address: string) {
    const loaded = new Promise<void>((resolve) => this.page.on('Page.loadEventFired', () => resolve()))
    await navigate(this.page, address)
    await loaded
  }

  /** Runs a script in the page and gives its result, a promise's too, as plain data. */
  async run<T>(expression: string): Promise<T> {
    const { result, exceptionDetails } = await this.page.send('Runtime.evaluate', {
      expression,
      awaitPromise: true,
      returnByValue: true
    })
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text)
    return result.value
  }

  /** The bytes of the Blob that a script gives. As plain data they would pass through each process as text. */
  async readBlob(expression: string): Promise<Buffer> {
    const { page } = this
    const { result } = await page.send('Runtime.evaluate', { expression })
    const objectId = result.objectId!
    const { uuid } = await page.send('IO.resolveBlob', { objectId })
    const handle = `blob:${uuid}`
    const pieces: Buffer[] = []
    for (let isEnd = false; !isEnd;) {
      const { data, base64Encoded, eof } = await page.send('IO.read', { handle, size: PIECE_SIZE })
      pieces.push(Buffer.from(data, base64Encoded ? 'base64' : 'utf8'))
      isEnd = eof
    }
    await Promise.all([page.send('IO.close', { handle }), page.send('Runtime.releaseObject', { objectId })])
    return Buffer.concat(pieces)
  }

  /** Each line that the page writes to its console. */
  onConsole(f: (text: string) => void) {
    this.consoleListener = f
  }

  async setContentSize(width: number, height: number) {
    this.size = { width, height }
    await this.page.send('Emulation.setDeviceMetricsOverride', {
      width,
      height,
      deviceScaleFactor: 1,
      mobile: false
    })
  }

  capture(rect: Rect, format: 'png' | 'jpeg', quality?: number): Promise<Buffer> {
    // For a part the browser lays the page out anew, twice.
    const isWhole = !rect.x && !rect.y && rect.width === this.size.width && rect.height === this.size.height
    return takePicture(this.page, isWhole ? undefined : rect, format, quality)
  }

  /** Resolves when nothing is left of it. */
  async close() {
    if (this.closed) return
    this.closed = true
    await this.onClose()
  }
}
