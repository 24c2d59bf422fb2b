/** A window of the program: an app window of the browser that shows one of our pages. */
import { randomUUID } from 'node:crypto'
import { EventEmitter } from 'node:events'
import { readFile } from 'node:fs/promises'
import type { Protocol as DevTools } from 'devtools-protocol'
import {
  BLOCKING_ADDRESS,
  HOST_TO_PAGE,
  PAGE_TO_HOST,
  decode,
  encode,
  type FromHost,
  type ToHost
} from '@share/bridge/wire'
import type { BrowserPage } from './browser'
import type { Channels } from './channels'
import type { Session } from './protocol'
import { fulfil, type RequestRules } from './requests'

export interface Rect {
  x: number
  y: number
  width: number
  height: number
}

/** The window's outer edges; `full` says whether it is maximised. */
export interface Bounds extends Rect {
  full: boolean
}

export interface WindowOptions {
  bounds: Partial<Rect>
  minWidth: number
  minHeight: number
  /** Seen until the page has painted. */
  colour: string
  /** The script that gives the page its host services. */
  bridge: string
  /** When the parent closes, this window closes too. */
  parent?: ShellWindow
}

/** Dragging a window's edge changes its size many times a second. */
const RESIZE_PAUSE = 100

export class ShellWindow {
  private readonly events = new EventEmitter()
  private readonly page: Session
  private readonly browser: Session
  private readonly secret = randomUUID()
  private windowId = 0
  private lastBounds: Bounds = { x: 0, y: 0, width: 0, height: 0, full: false }
  private destroyed = false
  private resizeTimer?: NodeJS.Timeout
  /** The only page that this window shows. */
  private address = ''
  /** Set while the page's document is about to be replaced: by itself, or by another one, which is refused. */
  private leaving: 'allowed' | 'refused' | undefined
  private inputBlocked = false
  private mayClose: () => Promise<boolean> = async () => true

  constructor(
    private readonly target: BrowserPage,
    private readonly options: WindowOptions,
    private readonly channels: Channels,
    private readonly rules: RequestRules
  ) {
    this.page = target.session
    this.browser = target.browser
    target.onGone(() => {
      this.destroyed = true
      clearTimeout(this.resizeTimer)
      this.events.emit('close', this.lastBounds)
    })
    options.parent?.onClose(() => this.close())
  }

  /** Puts everything in place that must be there before the first page. */
  async prepare() {
    const { page, options } = this
    page.on('Runtime.bindingCalled', ({ payload }) => void this.receive(payload))
    let shown = ''
    page.on('Page.frameNavigated', ({ frame }) => {
      if (frame.parentId) return
      shown = frame.url
      this.leaving = undefined
    })
    page.on('Page.loadEventFired', () => {
      if (shown !== this.address) return
      // The browser asks a page before it closes only when the user has touched it.
      this.quietly(page.send('Runtime.evaluate', { expression: '0', userGesture: true }))
      this.events.emit('load')
    })
    page.on('Page.navigatedWithinDocument', () => (this.leaving = undefined))
    page.on('Page.frameRequestedNavigation', ({ frameId, reason }) => {
      if (frameId === this.target.targetId) this.leaving = reason === 'reload' ? 'allowed' : 'refused'
    })
    // A reload by the user's key would lose unsaved work, and a frame may try to replace the page around it.
    page.on('Page.frameStartedNavigating', ({ frameId }) => {
      if (frameId === this.target.targetId) this.leaving ??= 'refused'
    })
    page.on('Page.javascriptDialogOpening', ({ type }) => {
      if (type === 'beforeunload') void this.answerLeaving()
    })
    const bridge = await readFile(options.bridge, 'utf8')
    const window = await this.browser.send('Browser.getWindowForTarget', { targetId: this.target.targetId })
    this.windowId = window.windowId
    await Promise.all([
      // New documents get the binding only while this is on.
      page.send('Runtime.enable'),
      page.send('Runtime.addBinding', { name: PAGE_TO_HOST }),
      page.send('Page.addScriptToEvaluateOnNewDocument', {
        source: `if (window === window.top) { const HOST_SECRET = '${this.secret}'; ${bridge} }`
      }),
      this.watchRequests(page, [{ urlPattern: BLOCKING_ADDRESS }, { resourceType: 'Document' }]),
      this.watchFrames(page),
      options.bounds.width ? this.setBounds(options.bounds) : this.getBounds()
    ])
  }

  /** Resolves when the page has loaded. */
  async load(address: string) {
    const loaded = new Promise((resolve) => this.events.once('load', resolve))
    this.address = address
    this.leaving = 'allowed'
    const { errorText } = await this.page.send('Page.navigate', { url: address })
    if (errorText) throw new Error(`${address} can't be loaded: ${errorText}`)
    await loaded
  }

  reload() {
    this.leaving = 'allowed'
    this.quietly(this.page.send('Page.reload'))
  }

  async getBounds(): Promise<Bounds> {
    if (this.destroyed) return this.lastBounds
    const { bounds } = await this.browser.send('Browser.getWindowBounds', { windowId: this.windowId })
    const { left: x = 0, top: y = 0, width = 0, height = 0, windowState } = bounds
    this.lastBounds = { x, y, width, height, full: windowState === 'maximized' }
    return this.lastBounds
  }

  async setBounds({ x, y, width, height }: Partial<Rect>) {
    await this.change({ left: x, top: y, width, height })
    await this.getBounds()
  }

  async isMaximized() {
    return (await this.getBounds()).full
  }

  maximize = () => this.quietly(this.change({ windowState: 'maximized' }))
  minimize = () => this.quietly(this.change({ windowState: 'minimized' }))
  restore = () => this.quietly(this.change({ windowState: 'normal' }))

  /** Brings the window to the front, from the task bar too. */
  async focus() {
    if (this.destroyed) return
    const { bounds } = await this.browser.send('Browser.getWindowBounds', { windowId: this.windowId })
    if (bounds.windowState === 'minimized') await this.change({ windowState: 'normal' })
    await this.page.send('Page.bringToFront')
  }

  async isFocused() {
    return !this.destroyed && Boolean(await this.evaluate('document.hasFocus()'))
  }

  onMaximize = (f: () => void) => void this.events.on('maximize', f)
  onUnmaximize = (f: () => void) => void this.events.on('unmaximize', f)

  /** Asked when the user closes the window by its frame; `close` itself asks nobody. */
  onCloseRequest(mayClose: () => Promise<boolean>) {
    this.mayClose = mayClose
  }

  onClose = (f: (last: Bounds) => void) => void this.events.on('close', f)

  async close() {
    if (this.destroyed) return
    await this.getBounds()
    this.quietly(this.browser.send('Target.closeTarget', { targetId: this.target.targetId }))
  }

  isDestroyed = () => this.destroyed

  /** The page or a frame in it wants a window of its own. It gets none. */
  onNewWindow = (f: (address: string, fromFrame: boolean) => void) => void this.events.on('newWindow', f)

  async toggleDevTools() {
    const { targetId } = this.target
    const open = await this.browser.send('Target.getDevToolsTarget', { targetId })
    if (open.targetId) await this.browser.send('Target.closeTarget', { targetId: open.targetId })
    else await this.browser.send('Target.openDevTools', { targetId })
  }

  async capture(rect: Rect, format: 'png' | 'jpeg', quality?: number): Promise<Buffer> {
    const clip = { ...rect, scale: 1 }
    const { data } = await this.page.send('Page.captureScreenshot', { clip, format, quality })
    return Buffer.from(data, 'base64')
  }

  /** While a native dialog is open. */
  async setInputBlocked(ignore: boolean) {
    this.inputBlocked = ignore
    if (!this.destroyed) await this.page.send('Input.setIgnoreInputEvents', { ignore }).catch(() => {})
  }

  /** Says whether the page listens to this channel. */
  async send(channel: string, payload?: unknown): Promise<boolean> {
    return Boolean(await this.deliver({ channel, payload }))
  }

  /** Where the files of a list in the page lie on disk. */
  async placesOfFiles(list: string, count: number): Promise<string[]> {
    const places: string[] = []
    for (let index = 0; index < count; index++) {
      const { result } = await this.page.send('Runtime.evaluate', {
        expression: `globalThis.${list}[${index}]`
      })
      const { path } = await this.page.send('DOM.getFileInfo', { objectId: result.objectId! })
      places.push(path)
    }
    return places
  }

  private change(bounds: DevTools.Browser.Bounds) {
    return this.browser.send('Browser.setWindowBounds', { windowId: this.windowId, bounds })
  }

  /** A window may close at any moment; what was asked of it then is void. */
  private quietly(work: Promise<unknown>) {
    work.catch(() => {})
  }

  private async evaluate(expression: string): Promise<unknown> {
    const reply = await this.page
      .send('Runtime.evaluate', { expression, returnByValue: true })
      .catch(() => undefined)
    return reply?.result.value
  }

  private deliver(message: FromHost) {
    return this.evaluate(`globalThis.${HOST_TO_PAGE}?.(${JSON.stringify(encode(message))})`)
  }

  private async receive(payload: string) {
    const { secret, id, channel, args } = decode<ToHost>(payload)
    if (secret !== this.secret) return
    if (channel === 'host:resized') return this.resized()
    if (id === undefined) return this.channels.tell(this, channel, args)
    this.deliver({ answerTo: id, outcome: await this.channels.ask(this, channel, args) })
  }

  private resized() {
    clearTimeout(this.resizeTimer)
    this.resizeTimer = setTimeout(() => this.quietly(this.checkSize()), RESIZE_PAUSE)
  }

  private async checkSize() {
    const before = this.lastBounds
    const now = await this.getBounds()
    if (now.full !== before.full) this.events.emit(now.full ? 'maximize' : 'unmaximize')
    const { minWidth, minHeight } = this.options
    const tooSmall = now.width < minWidth || now.height < minHeight
    if (tooSmall && !now.full) {
      await this.setBounds({ width: Math.max(now.width, minWidth), height: Math.max(now.height, minHeight) })
    }
  }

  /** The browser asks whether the page may be left: for another page, or because the window is being closed. */
  private async answerLeaving() {
    const { leaving } = this
    if (leaving === 'refused') this.leaving = undefined
    if (leaving) return this.quietly(this.allowLeaving(leaving === 'allowed'))
    await this.getBounds()
    // Our own question follows; the browser's must be gone by then.
    await this.allowLeaving(false)
    if (!this.inputBlocked && (await this.mayClose())) await this.close()
  }

  private allowLeaving(accept: boolean) {
    return this.page.send('Page.handleJavaScriptDialog', { accept })
  }

  private async watchRequests(session: Session, own: DevTools.Fetch.RequestPattern[]) {
    session.on('Fetch.requestPaused', (paused) => this.quietly(this.answerRequest(session, paused)))
    const patterns = [...own, ...this.rules.patterns()]
    if (patterns.length) await session.send('Fetch.enable', { patterns })
  }

  private async answerRequest(session: Session, paused: DevTools.Fetch.RequestPausedEvent) {
    const { requestId, request, frameId, resourceType } = paused
    const isTopFrame = session === this.page && frameId === this.target.targetId
    if (request.url === BLOCKING_ADDRESS) {
      const { secret, channel, args } = decode<ToHost>(request.postData ?? '{}')
      if (!isTopFrame || secret !== this.secret) return fulfil(session, requestId, '', 403)
      return fulfil(session, requestId, encode(await this.channels.ask(this, channel, args)))
    }
    if (isTopFrame && resourceType === 'Document' && request.url !== this.address) {
      this.leaving = undefined
      return session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
    }
    return this.rules.apply(session, paused)
  }

  /** Frames from other places run in processes of their own, with requests of their own. */
  private async watchFrames(session: Session) {
    session.on('Page.windowOpen', ({ url }) => this.events.emit('newWindow', url, session !== this.page))
    session.on('Target.attachedToTarget', async ({ sessionId, targetInfo }) => {
      const frame = this.target.sessionOf(sessionId)
      if (targetInfo.type === 'iframe') {
        await Promise.all([this.watchRequests(frame, []), this.watchFrames(frame)]).catch(() => {})
      }
      this.quietly(frame.send('Runtime.runIfWaitingForDebugger'))
    })
    await session.send('Page.enable')
    await session.send('Target.setAutoAttach', {
      autoAttach: true,
      waitForDebuggerOnStart: true,
      flatten: true
    })
  }
}
