import type { Live } from '../kinds'

export interface WindowSettings {
  navigationBarTitleText?: string
  navigationBarBackgroundColor?: string
  /** "black" or "white". */
  navigationBarTextStyle?: string
  /** "custom" hides the header. */
  navigationStyle?: string
  enablePullDownRefresh?: boolean
}

export interface TabItem {
  pagePath: string
  text?: string
  iconPath?: string
  selectedIconPath?: string
}

export interface TabBar {
  list?: TabItem[]
  color?: string
  selectedColor?: string
  backgroundColor?: string
  hide?: boolean
}

/** The file "manifest.json" in a mini-program's folder. */
export interface MiniProgramManifest {
  config?: {
    window?: WindowSettings
    /** By their paths; laid over `window`. */
    pages?: Record<string, WindowSettings>
    tabBar?: TabBar
  }
}

export interface PageMeta {
  /** The page's path. */
  id: string
  /** Opened as a tab, not on top of them. */
  tabBar: boolean
  window: WindowSettings
}

export interface Phone {
  device: string
  width: number
  height: number
  system: string
}

export interface AppletToast {
  title?: string
  icon?: string
  image?: string
  duration?: number
  mask?: boolean
}

export interface AppletDialog {
  title?: string
  content?: string
  showCancel?: boolean
  cancelText?: string
  cancelColor?: string
  confirmText?: string
  confirmColor?: string
  /** Takes the user's choice, once. */
  _click(isConfirmed: boolean): void
}

/** One console line of a mini-program. */
export interface AppletLogEntry {
  type: 'log' | 'info' | 'warn' | 'error' | 'debug'
  data: [text: string]
}

export interface InvokeReply {
  info: { error_code: 0 | 1; error_message?: string }
  data: unknown
}

/** Runs a script in a page view. */
export type PostPatch = (script: string) => void

/** The mini-program, and what its host asks of whoever shows it. */
export interface AppletOptions {
  path: string
  /** `ready` is to be called when the new view has loaded the template page, and again if it must load anew. */
  openPage(page: PageMeta, ready: (postPatch: PostPatch) => void): void
  /** The view that was opened last. */
  closePage?(): void
  updateCuccentPage?(page: PageMeta): void
  tabBar?(tabBar?: TabBar): void
  initBadgeList?(count: number): void
  tabBarBadge?(index: number, type: number, value: string): void
  switchTab?(item: TabItem, index: number): void
  toast?(toast: AppletToast | null): void
  modal?(dialog: AppletDialog): void
  authorize?(dialog: AppletDialog): void
  makePhoneCall?(dialog: AppletDialog): void
  startPullDownRefresh?(): void
  stopPullDownRefresh?(): void
  recorder?(entry: AppletLogEntry): void
  /** A request that was answered, with the answer as `callBackData`. */
  request?(params: object): void
}

/** One running mini-program. */
export interface AppletHandle {
  reload(): Promise<void>
  loadPage(page: string, tabBarClick?: boolean, query?: string): Promise<void>
  navigateBack(delta?: number): Promise<void>
  /** Runs script text beside the mini-program's own. */
  execute(command: string): Promise<void>
  executeWsCallBack(callbackId: number, result: InvokeReply): Promise<void>
  setWidthAndHeight(width: number, height: number): Promise<void>
  setPhone(phone?: Phone): Promise<void>
  /** Ends it with its timers and connections, as happens when the page that shows it goes. */
  close(): Promise<void>
}

/** The host of mini-programs. */
export interface AppletService {
  init(options: AppletOptions): Promise<Live<AppletHandle>>
  /** Hands out the address of the page that every page view loads. */
  loadTemplate(path: string, callback: (address: string) => void): Promise<void>
}

/** What a page may do with `<zuf-applet>`. */
export interface SimulatorMethods {
  changeTab(item: TabItem, index: number): void
  initBadgeList(count: number, type?: number, value?: string): void
  setTabBarBadge(index: number, type: number, value: string): void
  navigateBack(): void
  refresh(): void
  stopRefresh(): void
  reload(): void
}

/** The phone inside that element. */
export interface Simulator extends SimulatorMethods {
  setPhone(phone?: Phone): void
  unmount(): void
}
