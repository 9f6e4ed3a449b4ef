import { useCommonStore } from '@/app_shell/store/common'
import { log } from '@/app_shell/utils/log'
import { noteAnswer, servers } from '../../silence'
import { SNAPSHOTS, type SubscriptionFunction } from '../types'
import { createWebsocket, hangUp } from './createWebsocket'
import { connectionCodeOf } from './pushFrames'
import { createReconnects } from './reconnects'
import { requestBodies, SUBSCRIBE } from './requestBodies'

const BEAT = 5_000
/** A server that leaves a request unanswered for so long is gone. */
const ANSWER_TIME = 15_000
/** A server that has sent no frame for so long is asked for something. */
const SILENCE = 30_000
const KEEP_ALIVE_KEY = '000001.XSHG'

export interface ConnectionOptions {
  /** Asked at each attempt, because tokens change. */
  address: () => Promise<string>
  /** The server has spoken: it may be asked, and holds nothing yet. */
  onReady: () => void
  /** Answers whether the text was a frame: nothing else is an answer. */
  onFrame: (text: string) => boolean
  /** The connection has gone, or did not come up, while the computer is on line. */
  onLost: () => void
}

export type Connection = ReturnType<typeof createConnection>

/** Keeps a connection to a quote server: it comes back after a loss, and notices a server that is silent. */
export function createConnection({ address, onReady, onFrame, onLost }: ConnectionOptions) {
  let socket: WebSocket | undefined
  /** The server's number for this connection, which its first frame tells. */
  let code: string | undefined
  let receivedAt = 0
  /** Since when the server owes an answer. */
  let askedAt: number | undefined
  let attempt = 0
  let beat: ReturnType<typeof setInterval> | undefined
  const reconnects = createReconnects(open)

  function drop() {
    attempt++
    clearInterval(beat)
    if (socket) hangUp(socket)
    socket = undefined
    code = undefined
  }

  /** Connects anew, also in place of a connection that seems to live. */
  async function open() {
    reconnects.cancel()
    drop()
    const own = attempt
    askedAt = Date.now()
    beat = setInterval(checkAnswers, BEAT)
    const url = await address()
    if (own !== attempt) return
    socket = createWebsocket({
      url,
      onOpen: () => log(`websocket 建立连接 地址为:${url.split('?')[0]}`),
      onClose: lose,
      onError() {
        log('websocket 连接error')
        reconnects.later()
      },
      onMessage: receive,
    })
  }

  function receive(frame: string) {
    noteAnswer()
    receivedAt = Date.now()
    const dueSince = askedAt
    askedAt = undefined
    if (code === undefined) {
      code = connectionCodeOf(frame)
      if (code !== undefined) {
        log('websocket接收到第一次数据')
        reconnects.succeeded()
        onReady()
      }
    }
    const isAnswer = code !== undefined && onFrame(frame)
    if (!isAnswer) askedAt = dueSince
  }

  function send(funcid: SubscriptionFunction, body: object) {
    if (!socket || code === undefined) return
    askedAt ??= Date.now()
    const head = { user_key: 'quib', session_prod_code: code }
    socket.send(JSON.stringify({ req: { ver: 1000, funcid, head, body } }))
  }

  function checkAnswers() {
    const now = Date.now()
    if (askedAt !== undefined && now - askedAt > ANSWER_TIME)
      lose({ code: 1006, reason: 'no answer', wasClean: false })
    else if (now - receivedAt > SILENCE) askForSign()
  }

  /** Asks for what is always answered, unless the server owes an answer already. */
  function askForSign() {
    if (askedAt !== undefined) return
    for (const body of requestBodies(SNAPSHOTS, [KEEP_ALIVE_KEY], SUBSCRIBE)) send(SNAPSHOTS, body)
  }
  // Where other servers are silent the line may be, and prices would stand still beside them.
  servers.addEventListener('silent', askForSign)

  function lose({ code, reason, wasClean }: Pick<CloseEvent, 'code' | 'reason' | 'wasClean'>) {
    log('websocket 连接close')
    log(`websocket断开信息: code:${code},原因：${reason},是否异常：${wasClean}`)
    drop()
    // Without a network the page waits until it is back.
    if (useCommonStore().networkStatus === 'OFFLINE') return
    onLost()
    reconnects.later()
  }

  return {
    isReady: () => code !== undefined,
    open,
    send,
    close() {
      servers.removeEventListener('silent', askForSign)
      reconnects.cancel()
      drop()
    },
  }
}
