import { useRootStore } from '@/app_shell/store/root'
import { log } from '@/app_shell/utils/log'

export interface WebsocketOptions {
  url: string
  onOpen?: () => void
  onClose?: (event: Pick<CloseEvent, 'code' | 'reason' | 'wasClean'>) => void
  onError?: () => void
  onMessage?: (text: string) => void
}

/** Opens a socket. It goes through the user's proxy by itself: the whole engine does. */
export function createWebsocket(options: WebsocketOptions): WebSocket {
  const { url, onOpen, onClose, onError, onMessage } = options
  const { password: _, ...proxy } = useRootStore().proxy
  if (proxy.type && proxy.server) log(`websocket代理${JSON.stringify(proxy)}`)
  const socket = new WebSocket(url)
  socket.onopen = () => onOpen?.()
  socket.onclose = (event) => onClose?.(event)
  socket.onerror = () => onError?.()
  socket.onmessage = ({ data }: MessageEvent<string>) => onMessage?.(data)
  return socket
}

/** Closes a socket for good: nothing is heard of it any more, however long its end takes. */
export function hangUp(socket: WebSocket) {
  socket.onopen = socket.onclose = socket.onerror = socket.onmessage = null
  socket.close()
}
