import { onScopeDispose, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { log } from '@/app_shell/utils/log'
import { createWebsocket, hangUp } from '@/market_data/live/quoteServer/createWebsocket'

export interface ReconnectingSocketOptions {
  /** In the log. */
  name: string
  /** Asked at each attempt, because tokens change. Without a service there is no connection. */
  address: () => Promise<{ service: string; credentials: string } | undefined>
  /** Asks the server for a sign of life. */
  heartbeat: string
  /** The silence after which the server is asked, and again each time. */
  beat?: number
  /** A server that leaves a question unanswered for so long is gone. */
  answerTime?: number
  /** How long to wait after so many losses in a row; nothing gives up until the network comes back. */
  delay?: (losses: number) => number | undefined
  onOpen?: (send: (text: string) => void) => void
  onMessage: (text: string) => void
  /** Renews the credentials when the network is back, and when the server has turned them down. */
  renew?: () => Promise<unknown>
}

/** A socket for as long as the scope lives: it comes back after a loss, and with the network. */
export function useReconnectingSocket(options: ReconnectingSocketOptions) {
  const { beat = 10_000, answerTime = 30_000, delay = () => 1_000 } = options
  const store = useCommonStore()
  let socket: WebSocket | undefined
  /** The latest attempt; whatever an earlier one still brings does not count. */
  let attempt = 0
  let losses = 0
  /** Since the last connection that the server accepted. */
  let isRenewed = false
  let pulse: ReturnType<typeof setInterval> | undefined
  let retry: ReturnType<typeof setTimeout> | undefined

  function close() {
    attempt++
    clearInterval(pulse)
    clearTimeout(retry)
    if (socket) hangUp(socket)
    socket = undefined
  }

  async function open() {
    close()
    if (store.networkStatus === 'OFFLINE') return
    const own = attempt
    const address = await options.address().catch((error: Error) => {
      log(`${options.name} ${error.message}`, 'warn')
      return undefined
    })
    if (!address || own !== attempt) return
    const { service, credentials } = address
    let isOpen = false
    const lose = (reason: string) => {
      log(`${options.name} ${reason}`)
      close()
      // Once is enough: a service that is down accepts no credentials at all.
      const mayBeRefused = !isOpen && !isRenewed
      const wait = delay(++losses)
      if (wait === undefined) return log(`${options.name} reconnect reach limited, close`, 'warn')
      retry = setTimeout(() => void (mayBeRefused ? openRenewed() : open()), wait)
    }

    function hear() {
      let questions = 0
      clearInterval(pulse)
      pulse = setInterval(() => {
        if (questions++ * beat >= answerTime) lose('没有应答')
        else socket?.send(options.heartbeat)
      }, beat)
    }

    socket = createWebsocket({
      url: service + credentials,
      onOpen() {
        log(`${options.name} 建立连接 地址为:${service}`)
        isOpen = true
        isRenewed = false
        losses = 0
        hear()
        options.onOpen?.((text) => socket?.send(text))
      },
      onClose: () => lose('连接close'),
      onError: () => lose('连接error'),
      onMessage(text) {
        hear()
        options.onMessage(text)
      },
    })
  }

  async function openRenewed() {
    try {
      await options.renew?.()
      isRenewed = true
    } catch (error) {
      log(`${options.name} ${(error as Error).message}`, 'warn')
    }
    await open()
  }

  // A quote server that is lost is none of this connection's business.
  watch(
    () => store.networkStatus === 'OFFLINE',
    (isOffline) => {
      losses = 0
      if (isOffline) close()
      else void openRenewed()
    },
  )
  void open()
  onScopeDispose(close)
}
