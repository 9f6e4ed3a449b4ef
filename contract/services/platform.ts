import type { Known, Live } from '../kinds'
import type { DataOf, TabMeta, TopicName } from '../topics'
import type { Bounds } from '../window'

export interface OpenPageOptions {
  url: string
  /** Tells the page from others where its address holds a token, which changes while the page stays. */
  page?: string
  title?: string
  group?: string
  /** The calling window. */
  windowId?: number
  type?: 'im' | string
  /** Open in the detached-tab window. */
  isOpen?: boolean
  isThird?: boolean
  needSetColor?: boolean | string
  themeColor?: string
  code?: string
  functionId?: number | string
  show?: boolean
  flag?: number
  external?: boolean
  backgroundColor?: string
  frame?: boolean
  titleBarStyle?: string
}

export interface DialogRequest {
  type?: 'save' | 'open'
  browserWindow?: unknown
  options?: {
    title?: string
    message?: string
    buttonLabel?: string
    defaultPath?: string
    filters?: { name: string; extensions: string[] }[]
    properties?: ('openFile' | 'openDirectory' | 'multiSelections')[]
  }
}

export interface DialogResult {
  canceled: boolean
  /** The answer of a save dialog. */
  filePath?: string
  /** The answer of an open dialog. */
  filePaths?: string[]
}

export type WindowHandleEvent =
  'close' | 'closed' | 'focus' | 'blur' | 'resize' | 'enter-full-screen' | 'leave-full-screen'

/** A window, as every page may drive it. */
export interface WindowHandle {
  readonly id: number
  show(): Promise<void>
  hide(): Promise<void>
  /** Asks to close, as the user would. */
  close(): Promise<void>
  /** Closes without asking. */
  destroy(): Promise<void>
  focus(): Promise<void>
  /**
   * Raises the window above the others, also from the task bar. The keyboard stays where it is. Where the desktop knows
   * no such thing, the window stays as well, unless it may take the keyboard then. An open question for a file, which
   * would stay before it, is cancelled for a window that may.
   */
  moveTop(options?: { mayTakeKeyboard?: boolean }): Promise<void>
  isVisible(): Promise<boolean>
  maximize(): Promise<void>
  unmaximize(): Promise<void>
  isMaximized(): Promise<boolean>
  minimize(): Promise<void>
  restore(): Promise<void>
  isMinimized(): Promise<boolean>
  getBounds(): Promise<Bounds>
  /** What task bars leave of the screen that shows the window. */
  getWorkArea(): Promise<Bounds>
  setBounds(bounds: Partial<Bounds>): Promise<void>
  setPosition(x: number, y: number): Promise<void>
  setSize(width: number, height: number): Promise<void>
  center(): Promise<void>
  setMinimumSize(width: number, height: number): Promise<void>
  setResizable(flag: boolean): Promise<void>
  setMaximizable(flag: boolean): Promise<void>
  setAlwaysOnTop(flag: boolean): Promise<void>
  setTitle(title: string): Promise<void>
  setTrafficLightPosition(position: { x: number; y: number }): Promise<void>
  /** A picture of the window's contents: PNG, base 64. */
  capturePage(): Promise<string>
  on(event: WindowHandleEvent, handler: () => void): Promise<void>
}

/** A request on a request/reply topic; the answer comes on the topic followed by "-" and the `uuid`. */
export interface NativeActionRequest {
  target?: unknown
  params?: unknown
  uuid: string
  windowId: number
}

/** The runtime's own part. */
export interface RuntimePlatform {
  /** Answers the handler's slot number. */
  subscribe<T extends TopicName>(topic: T, handler: (data: DataOf<T>) => void): Promise<number>
  /** Every handler runs later than this call returns. */
  publish<T extends TopicName>(topic: T, ...data: DataArguments<DataOf<T>>): Promise<void>
  unSubscribe(topic: TopicName, slot: number): Promise<void>
  /** A new id, which a page makes itself. */
  uuid(): string
  relaunch(): Promise<void>
  getPageGroupMap: Known<Record<string, { id: number }>>
  getLanguage(): Promise<string>
  setLanguage(language: string): Promise<void>
  onLanguageChange(callback: (language: string) => void): Promise<void>
  getThemeInfo(): Promise<string>
  setThemeInfo(theme: string): Promise<void>
  onThemeChange(callback: (theme: string) => void): Promise<void>
  setZoomLevel(level: number): Promise<void>
  openPage(options: OpenPageOptions): Promise<void>
  /** Files a window under the name of the page group that it shows, for as long as it is open. */
  addPageGroup(group: { id: string; windowId: number }): Promise<void>
  /** Closes the window of a page group. */
  closePage(page: { id: string }): Promise<void>
  showDialog(request: DialogRequest): Promise<DialogResult | undefined>
  getWindowById(id: number): Promise<Live<WindowHandle> | undefined>
  maxWindow(id: number): Promise<void>
  minWindow(id: number): Promise<void>
  /** What embedded pages read: "Session", "loginAppKey", "AppVersion". */
  setParam(parameter: { key: string; value: unknown }): Promise<void>
  getParam(key: string): Promise<unknown>
}

/** What embedded pages and the main window add for tabs and dialogs. */
export interface TabPlatform {
  closeTab(options?: TabTarget): Promise<void>
  closeTabById(tab?: string | TabTarget): Promise<void>
  startEditing(options?: TabTarget): Promise<void>
  stopEditing(options?: TabTarget): Promise<void>
  /** Without an id: the home tab. */
  switchTabById(id?: string): Promise<void>
  forceRefreshTabById(id?: string): Promise<void>
  forceRefreshTab(): Promise<void>
  forceRefreshHomeTab(): Promise<void>
  refreshMenu(): Promise<void>
  showWindow(
    tag: string,
    url: string,
    title?: string,
    width?: number,
    height?: number,
  ): Promise<void>
  /** Null when the main window does not answer. */
  getAllTabsMeta(): Promise<TabMeta[] | null>
  getActiveTab(): Promise<{ id: string; [member: string]: unknown } | null>
  closeWindow(window?: number | { windowId?: number; [member: string]: unknown }): Promise<void>
}

export interface TabTarget {
  windowId?: number
  id?: string
  tabId?: string
  reason?: string
  [member: string]: unknown
}

/** Members that exist only in pages. */
export interface PagePlatform {
  executeFunctionByCode(functionCode: string, param?: unknown): void
  /** 1 is the natural size. */
  setZoomFactor(factor: number): Promise<void>
  /** Asks on a request/reply topic; every answer reaches the callback. */
  nativeActions(
    topic: string,
    target: unknown,
    params: unknown,
    callback: (answer: unknown) => void,
  ): void
  /** Answers every request on the topic with the handler's result. */
  handleNativeActions(topic: string, handler: (request: NativeActionRequest) => unknown): void
}

export type PlatformService = RuntimePlatform & TabPlatform

/** Topics without data are published without a second argument. */
export type DataArguments<T> = undefined extends T ? [data?: T] : [data: T]
