import type { Live } from '../kinds'
import type { ProxySetting } from '../servers'

export interface FetchOptions {
  method?: string
  /** GET: members of the query; otherwise the body. */
  data?: unknown
  /** The body when there is no `data`. */
  body?: string | Uint8Array
  headers?: Record<string, string>
  /** "json" answers the parsed value, anything else the text. */
  type?: 'json' | 'text'
  success?(result: unknown): void
  error?(error: unknown): void
  useSessionCookies?: boolean
  /** Milliseconds; 10,000 unless given. */
  timeout?: number
}

export interface DownloadOptions {
  url: string
  filename: string
  method?: string
  data?: unknown
  body?: string | Uint8Array
  /** The user's downloads folder unless given. */
  directory?: string
  /** Request headers. */
  authInfo?: Record<string, string | number>
  progress?(received: number, total: number): void
  success?(done: true): void
  error?(error: unknown): void
}

/** One file on its way to the disk. Whoever tries again sets what an earlier one has come to, before `start`. */
export interface Download {
  /** Goes on with the file that is there. Otherwise the half that a try has left is taken away. */
  resumed: boolean
  receivedBytes: number
  /** 0 until the first answer. */
  totalBytes: number
  /** "" until the first start. */
  filePath: string
  /** The HTTP status of the last answer; 0 until there is one. */
  readonly status: number
  /** Resolves when the file is complete. A pause rejects it too, but is not reported as an `error`. */
  start(): Promise<true>
  pause(): Promise<void>
  resume(): Promise<true>
}

export interface Downloader {
  /** False without a name or an address. */
  (options: DownloadOptions): Promise<Live<Download> | false>
  readonly defaultPath: string
}

export interface WebsocketOptions {
  url: string
  onOpen?(): void
  onMessage?(message: string | Uint8Array): void
  onClose?(): void
  onError?(): void
}

export interface WebsocketClient {
  send(message: string | Uint8Array): Promise<void>
  close(): Promise<void>
}

export interface NetService {
  fetch<T = unknown>(url: string, options: FetchOptions & { type: 'json' }): Promise<T>
  fetch(url: string, options?: FetchOptions): Promise<string>
  setProxy(proxy: ProxySetting): Promise<void>
  emptyProxy(): Promise<void>
  resolveProxy(url: string): Promise<string>
  createWebsocket(options: WebsocketOptions): Promise<Live<WebsocketClient>>
  /** Calls back once the target can be reached. */
  startNetCheck(target: string | undefined, callback: () => void): Promise<void>
  stopNetCheck(): Promise<void>
  downloader: Downloader
}

/** What a page hands to the main window's download manager: a file, or a picture as base 64. */
export interface DownloadRequest {
  url?: string
  filename?: string
  method?: string
  postData?: unknown
  base64?: string
}

/** Members that exist only in pages. */
export interface PageNet {
  download(request: DownloadRequest): void
  multipleDownload(requests: DownloadRequest[]): void
}
