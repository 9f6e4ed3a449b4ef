/*
 * Puts together the network service of the main process from the modules beside it, and adds
 * websockets. A fetch goes through fetchWith, which follows redirects and calls the chosen
 * exchange once for each hop. With session cookies, that exchange reads the shell's cookies before
 * a hop and stores new ones after it.
 */
import type { FetchOptions, NetService, WebsocketOptions } from '@/contract/services/net'
import { live } from '../bridge/members'
import { desktop } from '../desktop'
import { downloader } from './download'
import { exchange, type PreparedRequest } from './exchange'
import { startNetCheck, stopNetCheck } from './probe'
import { emptyProxy, resolveProxy, setProxy } from './proxy'
import { fetchWith } from './request'

/** Sends the cookies that all pages share, and keeps those of the answer. */
async function exchangeWithCookies(request: PreparedRequest) {
  const shell = await desktop()
  const cookies = await shell.readCookies(request.url)
  // The caller's headers come last, so a Cookie header of its own replaces the stored cookies.
  const headers = { ...(cookies && { Cookie: cookies }), ...request.headers }
  const answer = await exchange({ ...request, headers })
  // Awaited before the answer goes back, so that the next hop of a redirect already reads these
  // cookies.
  await shell.writeCookies(request.url, answer.cookies)
  return answer
}

const fetch = (url: string, options: FetchOptions = {}) =>
  fetchWith(url, options, options.useSessionCookies ? exchangeWithCookies : exchange)

async function createWebsocket({ url, onOpen, onMessage, onClose, onError }: WebsocketOptions) {
  const { WebSocket } = await import('ws')
  const socket = new WebSocket(url)
  socket.on('open', () => onOpen?.())
  // ws delivers text as a Buffer too, so only the flag tells the two kinds apart.
  socket.on('message', (data: Buffer, isBinary) =>
    onMessage?.(isBinary ? new Uint8Array(data) : data.toString()),
  )
  socket.on('close', () => onClose?.())
  socket.on('error', () => onError?.())
  return live({
    send: async (message: string | Uint8Array) => socket.send(message),
    close: async () => socket.close(),
  })
}

/** Requests, proxies and downloads of the main process. */
export const net: NetService = {
  fetch: fetch as NetService['fetch'],
  downloader,
  setProxy,
  emptyProxy,
  resolveProxy,
  createWebsocket,
  // The check may go on for long, so its promise is dropped and the caller's call resolves at
  // once.
  startNetCheck: async (target, callback) => void startNetCheck(target, callback),
  stopNetCheck: async () => stopNetCheck(),
}
