import type { GuestEvent } from '@/contract/services/runtime'
import { BLOB_DOOR, GUEST_SANDBOX } from '@/contract/window'
import { isListed, originOfFrame } from '../embedded/listed'
import { isWeb } from '../flags'
import { zuf } from '../zuf'
import { followOwnPages, ownWindowOf } from './ownFrame'
import { stepBack } from './stepBack'

/** A page that dies again within this time would do so for ever: it waits for the user. */
const CRASH_MEMORY = 60_000

const eventNames: Partial<Record<GuestEvent['type'], string>> = {
  started: 'started-loading',
  loaded: 'load',
  title: 'titlechange',
}

let count = 0

/** Ends once the page that runs it has been on the screen, which the engine tells as a measurement. */
const seen = () =>
  new Promise<void>((done) => {
    new PerformanceObserver(() => done()).observe({ type: 'paint', buffered: true })
  })

const frameAddress = (url: string) =>
  url.startsWith(`blob:${location.origin}/`)
    ? url
    : url.replace(/^blob:(https?:\/\/[^/]+)\//, `$1${BLOB_DOOR}#`)

/** On the full screen, a foreign page could pass for the terminal and ask for its password. */
const permissions = () =>
  ['clipboard-write; fullscreen', "'self'", ...zuf.api.webview.getListedOrigins()].join(' ')

/**
 * `<zuf-webview src="…">` shows a page of the web with its own guest script. It dispatches "started-loading",
 * "load" {title, url, status}, "titlechange" {title} and "new-window" {url}: only the element's user can open
 * something. Where nobody answers, "unreachable" stands for the first two, and "saved" where a file came.
 * After a step back it dispatches "back" {url}.
 * A page of a mini-program also has "console-message" {message}.
 * With the attribute `keeps-keys` the page's keys do not reach the keyboard wizard. With `keeps-page` another `src`
 * loads nothing: it is where the same page is to be had from now on, as when a token in its address was renewed.
 */
export class WebviewElement extends HTMLElement {
  static readonly observedAttributes = ['src']

  private readonly frame = document.createElement('iframe')
  /** The page has crashed, and runs nothing until it is loaded. */
  isDead = false
  private diedAt = -Infinity
  /** The address of the last page that there was; nothing before the first. */
  lastShown?: string
  /** What the frame was last sent to. */
  private loaded = ''
  /** What was to be shown when a page last came. */
  private reached = ''

  connectedCallback() {
    const { frame } = this
    // Frames of all windows are told apart by their names.
    frame.name ||= `zuf-webview-${zuf.id}-${++count}`
    // The page must be watched before it loads.
    void zuf.api.webview.watch(frame.name, this.report, this.hasAttribute('keeps-keys'))
    // An element that was only moved brings its frame along.
    if (frame.parentNode) return
    frame.setAttribute('sandbox', GUEST_SANDBOX)
    frame.style.cssText = 'display: block; width: 100%; height: 100%; border: 0'
    if (!this.style.display) this.style.display = 'block'
    followOwnPages(frame, this.report)
    this.append(frame)
    this.load()
  }

  disconnectedCallback() {
    void zuf.api.webview.unwatch(this.frame.name)
  }

  attributeChangedCallback() {
    if (this.frame.isConnected && !this.hasAttribute('keeps-page')) this.load()
  }

  get src() {
    return this.getAttribute('src') ?? ''
  }

  set src(url: string) {
    this.setAttribute('src', url)
  }

  /** An earlier page is still there. Another fragment alone loads none. */
  get isOnItsWay() {
    return this.src.split('#')[0] !== this.reached.split('#')[0]
  }

  /** Runs source text in the shown page and answers its plain result. */
  async executeJavaScript(source: string): Promise<unknown> {
    const own = ownWindowOf(this.frame)
    return own ? own.eval(source) : zuf.api.webview.executeJavaScript(this.frame.name, source)
  }

  /** Ends once the shown page has been on the screen. */
  seen = () => this.executeJavaScript(`(${seen})()`)

  /** A browser lets no script into a page of another origin. */
  get isSealed() {
    return isWeb && !this.frame.contentDocument
  }

  /** Asks a sealed page to run source text itself. Only one of a listed server is asked. */
  askToRun(source: string) {
    const origin = originOfFrame(this.frame)
    const request = { channel: 'exexuteJavascript', params: source }
    if (isListed(origin)) this.frame.contentWindow?.postMessage(request, origin)
  }

  /** Whether the shown page itself has posted a message, and no other one or frame inside it. */
  isSenderOf({ source }: MessageEvent) {
    return !!source && source === this.frame.contentWindow
  }

  /** Gives the keyboard to the shown page, which hears of it also where its frame has had it before. */
  override focus() {
    this.frame.blur()
    this.frame.focus()
  }

  reload() {
    if (this.isDead || this.isSealed || this.src !== this.loaded) this.load()
    else void this.executeJavaScript('location.reload()')
  }

  /** Shows what the page has shown before, if anything. */
  async goBack() {
    if (this.isSealed) return this.askToRun('window.history.go(-1)')
    const url = await stepBack(this)
    if (url) this.dispatchEvent(new CustomEvent('back', { detail: { url } }))
  }

  load() {
    this.isDead = false
    this.loaded = this.src
    this.frame.allow = permissions()
    this.frame.src = frameAddress(this.src) || 'about:blank'
  }

  private revive() {
    this.isDead = true
    if (performance.now() - this.diedAt > CRASH_MEMORY) this.load()
    this.diedAt = performance.now()
  }

  private readonly report = (event: GuestEvent) => {
    if (event.type === 'crashed') return this.revive()
    if (event.type === 'back') return void this.goBack()
    if (event.type === 'started') this.lastShown = event.url
    if (event.type === 'started' || event.type === 'loaded') this.reached = this.src
    const { type, ...detail } = event
    this.dispatchEvent(new CustomEvent(eventNames[type] ?? type, { detail }))
  }
}

// The phone of a mini-program brings its own copy into pages that may have one.
if (!customElements.get('zuf-webview')) customElements.define('zuf-webview', WebviewElement)

declare global {
  interface HTMLElementTagNameMap {
    'zuf-webview': WebviewElement
  }
}
