import type { SessionUser } from '../account'
import type { Known, Live } from '../kinds'
import type { Bounds } from '../window'

/** A key-value store in a JSON file: keys and values are texts. */
export interface Storage {
  /** Resolves when the file is written. */
  set(key: string, value: unknown): Promise<void>
  /** Puts the members of a record into the stored one, to which others may write as well. Both are JSON texts. */
  merge(key: string, members: string): Promise<void>
  get(key: string): Promise<string | undefined>
  /** Sets the value to "" in memory only. */
  empty(key: string): Promise<void>
  clear(): Promise<void>
  getAll(): Promise<Record<string, string>>
  getStoragePath(): Promise<string>
}

export interface FolderItem {
  name: string
  isFolder: boolean
  /** In bytes. */
  size: number
  /** The time of the last change, in milliseconds. */
  changed: number
}

/** A file that is too large to be handed over at once. */
export interface FileInPieces {
  name: string
  /** In bytes: who reads it knows by that whether the other side has gone. */
  size: number
  /** Answers the next piece. */
  read(): Promise<Uint8Array | undefined>
}

export interface FileService {
  /** The store of one user; null for a sign that cannot name a folder. */
  createStorageTo(sign: string): Promise<Live<Storage> | null>
  readFile(path: string): Promise<Uint8Array>
  readFile(path: string, options: BufferEncoding | { encoding: BufferEncoding }): Promise<string>
  /** Answers an empty record when the file cannot be read or parsed. */
  readFileAsJSON(path: string): Promise<unknown>
  writeFile(file: { path: string; content: string | Uint8Array }): Promise<true>
  /** Into the folder of downloads, beside files of the same name. Answers the name that it got. */
  saveDownload(file: FileInPieces): Promise<string>
  access(path: string): Promise<boolean>
  /** What a folder holds, apart from hidden files. */
  readFolder(path: string): Promise<FolderItem[]>
  /** Only computes names: no file is touched. */
  rename(path: string, modifier: NameModifier): Promise<string>
  rename(paths: string[], modifier: NameModifier): Promise<string[]>
  showItemInFolder(path: string): Promise<void>
  openPath(path: string): Promise<void>
}

/** Gets the base name and the extension (with its dot), answers the new file name. */
export type NameModifier = (baseName: string, extension: string) => string | Promise<string>

export type LogLevel = 'error' | 'warn' | 'info' | 'debug'

export interface LogEntry {
  level: LogLevel
  message: unknown
  /** "YYYY-MM-DD HH:mm:ss", local time. */
  timestamp: string
  stack?: string
}

export interface LogUploadOptions {
  url: string
  method?: string
  headers?: Record<string, string>
  /** Sent with every batch. */
  profileSet?: Record<string, unknown>
  uploadFormat?(entry: LogEntry): unknown
  bodyFormat?(
    items: unknown[],
    transport: { headers: Record<string, string>; profileSet: Record<string, unknown> },
  ): string
  level?: LogLevel
  /** Bytes that make a batch go at once. */
  size?: number
  /** Milliseconds after which a batch goes in any case. */
  timeSpan?: number
}

export interface Logger {
  readonly loggerPath: string
  log(message: unknown, level?: LogLevel): Promise<void>
  info(message: unknown): Promise<void>
  debug(message: unknown): Promise<void>
  warn(message: unknown): Promise<void>
  error(message: unknown): Promise<void>
  config(options?: {
    level?: LogLevel
    maxSize?: string
    printFormat?(entry: LogEntry): unknown
  }): Promise<void>
  submitTo(options: LogUploadOptions): Promise<void>
  forceUpload(): Promise<void>
}

export interface SystemInfo {
  release: string
  platform: 'win32' | 'darwin' | 'linux'
  /** "UTC+8", "UTC+-5", "UTC+5.5". */
  timezone: string
  mac: string
}

/** On Windows `mounted` is "c:" and `available` a number of bytes; elsewhere all members are texts. */
export interface DiskInfo {
  mounted: string
  /** Bytes on Windows, elsewhere blocks of 1,024 bytes. */
  available: number | string
  filesystem?: string
  blocks?: string
  used?: string
  capacity?: string
}

export interface OsService {
  getSystemInfo: Known<SystemInfo>
  getDiskInfo(): Promise<DiskInfo[]>
  /** True where the marker of a test environment lies beside the application folder. */
  isTest(): Promise<boolean>
}

export interface SystemService {
  readonly pluginName: 'system'
  /** Microseconds. */
  getCpuUsage(): Promise<{ user: number; system: number }>
  /** Bytes. */
  getMemoryUsage(): Promise<{ rss: number; heapTotal: number; heapUsed: number; external: number }>
  install(): Promise<void>
  uninstall(): Promise<void>
}

/** 0 no session, 1 new session, 2 locked, 3 unlocked. */
export type SessionStatus = 0 | 1 | 2 | 3

export interface SessionService {
  userLogin(user: SessionUser): Promise<void>
  userLogout(): Promise<void>
  /** A `time` above 0 unlocks after as many milliseconds. */
  lock(options: { time?: number }): Promise<void>
  unlock(): Promise<void>
  isLocked: Known<boolean>
  getUser(callback: (user: SessionUser | null) => void): Promise<void>
  onChange(callback: (change: { status: SessionStatus }) => void): Promise<void>
}

/** Usage analytics. */
export interface AnalyticsService {
  init(options: { server_url?: string }): Promise<void>
  login(profile: { id: string; [member: string]: unknown }): Promise<void>
  setCommonProperties(properties: Record<string, unknown>): Promise<void>
  track(event: {
    eventName: string
    anonymousId?: string
    [property: string]: unknown
  }): Promise<void>
}

export interface WorkerHandle {
  postMessage(message: unknown): Promise<void>
  onMessage(handler: (message: unknown) => void): Promise<void>
  terminate(): Promise<void>
}

export interface WorkerService {
  /** Runs the module `bundle` in a thread that finds `onMessage`, `postMessage` and `workerData` among its globals. */
  create(bundle: string, data?: unknown): Promise<Live<WorkerHandle>>
}

/** What a page inside a `zuf-webview` reports. */
export type GuestEvent =
  | { type: 'started'; url: string }
  /** `status` is that of its server's answer; 0 or nothing where that cannot be known. */
  | { type: 'loaded'; url: string; title: string; status?: number }
  /** Nobody answers, or nothing but an error: there is no page. */
  | { type: 'unreachable' }
  /** The first address was that of a file, which is being saved: there is no page. */
  | { type: 'saved' }
  | { type: 'title'; title: string }
  | { type: 'new-window'; url: string }
  /** The user wants to see what the page has shown before. */
  | { type: 'back' }
  | { type: 'console-message'; message: string }
  | { type: 'crashed' }

export interface WebviewService {
  /** Follows the page that the frame element of this name shows, whatever it navigates to. */
  watch(frameName: string, handler: (event: GuestEvent) => void, keepsKeys?: boolean): Promise<void>
  unwatch(frameName: string): Promise<void>
  /** Runs source text in that page and answers its plain result. */
  executeJavaScript(frameName: string, source: string): Promise<unknown>
  createView(view: { url: string; anchor: number; bounds: Bounds }): Promise<void>
  /** The origins of the server list's own web addresses. */
  getListedOrigins: Known<string[]>
}

/** Updates come with the system's packages: `check` always finds none, the rest does nothing. */
export interface UpdaterService {
  check(callbacks?: UpdateCallbacks): Promise<void>
  clearCache(): Promise<void>
  install(options?: { isRestart: boolean; isSilent: boolean }): Promise<void>
  setFeed(feed: { path: string }): Promise<void>
  setAutoDownload(flag: boolean): Promise<void>
  downloadUpdate(): Promise<void>
  getCurrentVersion(): Promise<string | undefined>
  compareVersion(version: string, other?: string): Promise<number | undefined>
  getDescJson(address?: string): Promise<unknown>
  setProxy(proxy: unknown): Promise<void>
  emptyProxy(): Promise<void>
}

export interface UpdateCallbacks {
  onChecking?(): void
  onUpdateNotAvailable?(reason: string): void
  onUpdateAvailable?(info: unknown): void
  onDownloadProgress?(progress: unknown): void
  onUpdateDownloaded?(info: unknown): void
  onError?(error: unknown): void
}

/** Key combinations that work while another program has the focus, where the platform can. */
export interface ShortcutService {
  register(shortcut: { key: string; callback: () => unknown }): Promise<boolean>
  registerAll(shortcuts: { keys: string[]; callback: () => unknown }): Promise<boolean>
  isRegistered(key: string): Promise<boolean>
  unregister(key: string): Promise<void>
  unregisterAll(): Promise<void>
}

export interface BaseService {
  getBasePath(): Promise<string>
}

export interface ApplicationService {
  setAppName(name: string): Promise<void>
  setAboutPanelOptions(options: { name: string }): Promise<void>
}
