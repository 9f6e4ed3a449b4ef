import type { KeyboardWizardEvent } from '@/contract/topics'
import type { Bounds, WindowOptions } from '@/contract/window'

/** `origin` is that of the document that sent the message, such as "https://example.com". */
export type MessageHandler = (message: string, origin: string) => void

/** A page that the shell drives: a window's own page or a guest inside one. */
export interface ShellPage {
  /** Runs source text in the page and answers its JSON-like result; the text may be a promise. */
  evaluate<T = unknown>(source: string, options?: { userGesture?: boolean }): Promise<T>
  /** Calls the function that stands under `name` on the page's global object. The hot way to a page. */
  call(name: string, ...args: unknown[]): void
  /** Offers `name` to the page's own documents, not to frames inside: a function that takes one text. */
  expose(name: string, handler: MessageHandler): Promise<void>
  url(): string
  capture(format?: 'png' | 'jpeg'): Promise<Uint8Array>
}

export interface ShellWindow extends ShellPage {
  /** Counts from 1 in order of creation. */
  readonly id: number
  load(url: string): Promise<void>
  reload(): Promise<void>
  /** Shows the window where the user left it; at first, or when that screen has gone, beside the one it belongs to. */
  show(): Promise<void>
  hide(): void
  isVisible(): boolean
  focus(): void
  /**
   * Brings the window into sight, also from the task bar. The keyboard stays where it is. Where the desktop knows no
   * such thing, the window stays as well, unless it may take the keyboard then. An open question for a file, which would
   * stay before it, is cancelled for a window that may.
   */
  moveTop(options?: { mayTakeKeyboard?: boolean }): Promise<void>
  maximize(): void
  /** Takes the window to where it was, or on its present screen where that one has gone. */
  unmaximize(): Promise<void>
  isMaximized(): boolean
  minimize(): void
  restore(): void
  isMinimized(): boolean
  getBounds(): Bounds
  /** What task bars leave of the screen that shows the window. */
  workArea(): Promise<Bounds>
  setBounds(bounds: Partial<Bounds>): void
  setMinimumSize(width: number, height: number): void
  setResizable(resizable: boolean): void
  setAlwaysOnTop(flag: boolean): void
  setTitle(title: string): void
  /** Zooms this window alone, until it closes; 1 is the natural size. */
  setZoomFactor(factor: number): Promise<void>
  /** The page, or a frame of its own origin, asked the engine for a window and got none. */
  onNewWindow(handler: (url: string) => void): void
  /** Asks to close: `onClose` may refuse. */
  close(): void
  /** Closes without asking. */
  destroy(): void
  isDestroyed(): boolean
  /** The handler answers false to keep the window open. */
  onClose(handler: () => boolean): void
  on(event: WindowEvent, handler: () => void): void
}

/** "loading": the page goes away and another one comes, so all that it registered is void. */
export type WindowEvent =
  | 'ready-to-show'
  | 'loading'
  | 'loaded'
  | 'closing'
  | 'closed'
  | 'crashed'
  | 'focus'
  | 'blur'
  | 'resize'
  | 'enter-full-screen'
  | 'leave-full-screen'

export interface GuestEvents {
  loaded: []
  closed: []
  navigated: []
  /** The guest's process has died. The frame stays empty until its window loads something into it. */
  crashed: []
  /** The user has pressed a key, outside the fields that take text. No page can make this up. */
  key: [press: KeyboardWizardEvent['eventKeyboard']]
  /** The user has pressed the mouse's button for the way back. */
  back: []
  /** The page, or any frame inside it, asked the engine for a window and got none. */
  'new-window': [url: string]
  /** A line that the page itself, no frame inside it, has written to its console. */
  console: [message: string, origin: string]
}

/**
 * A foreign or server page shown inside a tab: any frame of a window's page whose address is not the
 * application's own. Reported before its first document runs, so what it is offered at once is there.
 */
export interface ShellGuest extends ShellPage {
  readonly id: string
  readonly window: ShellWindow
  /** The `name` of the frame element that shows the guest. */
  readonly frameName: string
  on<Name extends keyof GuestEvents>(
    event: Name,
    handler: (...data: GuestEvents[Name]) => void,
  ): void
  /** Whether the user has lately clicked or typed in the guest. Each click is good for one answer. */
  takeGesture(): boolean
}

export interface ProxySettings {
  /** "http://host:port", "socks5://host:port"; absent: a direct connection. */
  server?: string
  username?: string
  password?: string
}

export interface FileFilter {
  name: string
  extensions: string[]
}

export interface DialogOptions {
  title?: string
  /** The text of the button, where the system's program lets it be set. */
  buttonLabel?: string
  defaultPath?: string
  filters?: FileFilter[]
  properties?: ('openFile' | 'openDirectory' | 'multiSelections')[]
}

/** What the scheme handler answers for a request of an application page. */
export interface SchemeAnswer {
  status: number
  headers?: Record<string, string>
  body?: string | Uint8Array
}

export interface ShellOptions {
  /** Every `zuf://` address names a file below this folder, and nothing outside it is served. */
  applicationFolder: string
  /** The one exception: what `zuf://zuf-runtime/` names. */
  runtimeFolder?: string
  /** Profile of the browser engine and the application's own data. */
  userDataFolder: string
  /** Takes what pages save. Without it that is the user's folder "Downloads". */
  downloadsFolder?: string
  /** Hears the name of a file that did not get there. Its page cannot know. */
  onSaveFailure?: (name: string) => void
  /** Runs in every application page before the page's own code. */
  windowScript: string
  /** Runs in every guest, and in the frames of its process, before the page's own code. */
  guestScript: string
  /**
   * The engine has been launched, and needs some tenths of a second now. Neither script has been read. Where something
   * is missing that takes longer, this answers how to get it: the engine starts anew after that, as its first window
   * would stand there empty.
   */
  onLaunch?(): (() => Promise<unknown>) | undefined
  /** What pages take for the local time, such as "Asia/Shanghai". Without it that is the computer's. */
  timeZone?: string
  /** Hosts whose pages keep ordinary cookies as guests; ".example.com" takes the subdomains too. */
  cookieHosts?: string[]
  /** What guests call themselves. Without it they name the browser engine as it is. */
  guestUserAgent?: string
  /** Answers a synchronous request of an application page below "/__zuf/": only for what no copy in the page can hold. */
  answerSync?(path: string, body: string, window: ShellWindow): SchemeAnswer | Promise<SchemeAnswer>
  /** Switches from the command line that go on to the browser engine. "--headless" draws in memory only. */
  switches?: string[]
  /** Hears what application pages write to their console, and the errors that nothing caught. */
  onConsole?(window: ShellWindow, level: string, text: string): void
}

export type ShellEvent = 'window-all-closed' | 'before-quit' | 'will-quit' | 'quit'

export type DialogRequest = DialogOptions & { type: 'open' | 'save' }

/** Answers the paths that the user chooses, none when it is cancelled, as the signal does. */
export type FileAsker = (
  request: DialogRequest,
  owner: ShellWindow,
  signal: AbortSignal,
) => Promise<string[]>

export interface Shell {
  readonly name: string
  readonly version: string
  readonly userDataFolder: string
  /** True without a display: windows are drawn in memory only. */
  readonly headless: boolean
  /**
   * Windows come up one after another; those that start hidden wait until the first one shows its page.
   * The promise stays open when the last window closes meanwhile: the application ends then.
   */
  createWindow(options?: WindowOptions): Promise<ShellWindow>
  windows(): ShellWindow[]
  guests(): ShellGuest[]
  onGuest(handler: (guest: ShellGuest) => void): void
  /** The frame of this name was to show a page, and got a file that is being saved. */
  onFileInFrame(handler: (frameName: string) => void): void
  /** Names the guests whose own page may save files without a click. */
  trustGuests(isTrusted: (guest: ShellGuest) => boolean): void
  /** "quit": the browser engine has ended, and nothing of the shell keeps the process any more. */
  on(event: ShellEvent, handler: () => void): void
  /** Asks every window to close, then ends. A window that refuses keeps the application running. */
  quit(): void
  /** The next start begins on the screen of the first window: noted as that closes, or here when the process ends before. */
  rememberScreen(): Promise<void>
  setProxy(proxy: ProxySettings): Promise<void>
  /**
   * A loopback proxy, "http://name:secret@127.0.0.1:port", that the main process's own requests go through as those of
   * pages do.
   */
  proxyAddress(): string
  showOpenDialog(options: DialogOptions): Promise<string[]>
  showSaveDialog(options: DialogOptions): Promise<string | undefined>
  /** Asks for files where the system has no program that does. */
  askInWindow(asker: FileAsker): void
  /**
   * Answers file dialogs in place of the system: the paths, none when cancelled. Without a display and an answer every
   * dialog is cancelled.
   */
  answerDialogs(handler: ((request: DialogRequest) => string[]) | undefined): void
  /** The "Cookie" header that a page would send to an address. */
  readCookies(url: string): Promise<string>
  /** Keeps what the "Set-Cookie" headers of an answer say. */
  writeCookies(url: string, headers: string[]): Promise<void>
  writeClipboardText(text: string): Promise<void>
  readClipboardText(): Promise<string>
  writeClipboardImage(png: Uint8Array): Promise<void>
  openPath(path: string): Promise<void>
  openExternal(url: string): Promise<void>
  showItemInFolder(path: string): void
  /** Hears a key such as "Ctrl+Shift+F5" whichever program has the focus; false where the desktop does not give it. */
  grabKey(accelerator: string, handler: () => void): Promise<boolean>
  releaseKey(accelerator: string): void
}
