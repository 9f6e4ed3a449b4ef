import { onScopeDispose, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { log } from '@/app_shell/utils/commonUtils'
import { createWebsocket, hangUp } from '@/market_data/live/quoteServer/createWebsocket'

const BEAT = 10_000
/** A connection on which something came since then needs no question. */
const QUIET = 9_000
/** A server that leaves a question unanswered for so long is gone. */
const ANSWER_TIME = 30_000
const RECONNECT_DELAY = 1_000

export interface ReconnectingSocketOptions {
  /** In the log. */
  name: string
  /** Asked at each attempt, because tokens change. Without a service there is no connection. */
  address: () => Promise<{ service: string; credentials: string } | undefined>
  /** Asks the server for a sign of life. */
  heartbeat: string
  onOpen?: (send: (text: string) => void) => void
  onMessage: (text: string) => void
  /** Runs when the network is back, before the connection. */
  onReturn?: () => Promise<unknown>
}

/** A socket for as long as the scope lives: it comes back after a loss, and with the network. */
export function useReconnectingSocket(options: ReconnectingSocketOptions) {
  const store = useCommonStore()
  let socket: WebSocket | undefined
  let attempt = 0
  let receivedAt = 0
  let askedAt: number | undefined
  let beat: ReturnType<typeof setInterval> | undefined
  let retry: ReturnType<typeof setTimeout> | undefined

  function close() {
    attempt++
    clearInterval(beat)
    clearTimeout(retry)
    if (socket) hangUp(socket)
    socket = undefined
  }

  function reconnect(reason: string) {
    log(`${options.name} ${reason}`)
    close()
    retry = setTimeout(() => void open(), RECONNECT_DELAY)
  }

  async function open() {
    close()
    if (store.networkStatus !== 'ONLINE') return
    const own = attempt
    const address = await options.address()
    if (!address || own !== attempt) return
    const { service, credentials } = address
    socket = createWebsocket({
      url: service + credentials,
      onOpen() {
        log(`${options.name} 建立连接 地址为:${service}`)
        receivedAt = Date.now()
        askedAt = undefined
        beat = setInterval(checkLife, BEAT)
        options.onOpen?.((text) => socket?.send(text))
      },
      onClose: () => reconnect('连接close'),
      onError: () => reconnect('连接error'),
      onMessage(text) {
        receivedAt = Date.now()
        askedAt = undefined
        options.onMessage(text)
      },
    })
  }

  function checkLife() {
    const now = Date.now()
    if (askedAt !== undefined && now - askedAt >= ANSWER_TIME) return reconnect('没有应答')
    if (now - receivedAt <= QUIET) return
    askedAt ??= now
    socket?.send(options.heartbeat)
  }

  watch(
    () => store.networkStatus,
    async (status) => {
      if (status !== 'ONLINE') return close()
      await options.onReturn?.().catch((error: Error) => log(error.message, 'warn'))
      void open()
    },
  )
  void open()
  onScopeDispose(close)
}
