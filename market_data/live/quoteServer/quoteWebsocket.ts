import { log } from '@/app_shell/utils/commonUtils'
import { zuf } from '@/app_shell/zuf'
import { fromJsonText } from '@/contract/kinds'
import type { SnapshotRecord } from '@/contract/security'
import type { QuoteServer } from '@/contract/servers'
import { beginMarketDay, catchUpOnMarketDays } from '../marketReset'
import { inBackground } from '../requests'
import { deliverSnapshot } from '../snapshot/deliverSnapshot'
import { SNAPSHOTS } from '../types'
import { deliver, forgetRecords, isWanted, subscribersOf } from '../wantedCodes'
import { createConnection } from './connection'
import { createHoldings } from './holdings'
import { kindOfPush, readFrame, resetMarketsOf } from './pushFrames'
import type { CreateQuoteClient } from './quoteClient'

/** With the sign-in data of this moment: a token of the start may have been replaced since. */
async function addressOf({ ws, app_key }: QuoteServer): Promise<string> {
  const login = await zuf.api.user.userInfo()
  if (!login) throw new Error('Quote servers need a signed-in user.')
  const { userInfo, refresh_token } = fromJsonText(login)
  const query = { auth_id: userInfo.userId, tocken: refresh_token, app_key: String(app_key) }
  return `${ws as string}?${new URLSearchParams(query)}`
}

/** The client of one server's WebSocket. */
export const createQuoteWebsocket: CreateQuoteClient = (server, events) => {
  let isStarted = false
  let wasReady = false
  let wasLost = false
  let awaitingAnswer: (() => void)[] = []

  const connection = createConnection({
    address: () => addressOf(server),
    onReady,
    onFrame,
    onLost() {
      wasLost = true
      events.onLost()
    },
  })
  const holdings = createHoldings(connection)

  /** What came until now is no longer the present, and the server has to be asked for everything. */
  function subscribeAnew() {
    log('准备重连websocket')
    for (const [funcid, keys] of holdings.wanted) forgetRecords(funcid, keys)
    holdings.renew()
  }

  function onReady() {
    if (wasReady) subscribeAnew()
    else holdings.renew()
    events.onReady()
    if (wasReady) tellReturn()
    if (wasReady || wasLost) inBackground(catchUpOnMarketDays())
    wasReady = true
  }

  function tellReturn() {
    const subscribers = [...holdings.wanted].flatMap(([funcid, keys]) => [
      ...subscribersOf(funcid, keys),
    ])
    for (const subscriber of new Set(subscribers)) subscriber.onReturn?.()
  }

  function tellAnswered() {
    const callbacks = awaitingAnswer
    awaitingAnswer = []
    for (const callback of callbacks) queueMicrotask(callback)
  }

  function onFrame(text: string) {
    const frame = readFrame(text)
    if (!frame) return
    const markets = resetMarketsOf(frame)
    if (markets) {
      log(text)
      subscribeAnew()
      void beginMarketDay(markets)
    }
    const { funcid, payload, read } = kindOfPush(frame)
    const data = frame.data?.[payload]
    if (!data) return tellAnswered()
    read(
      data,
      (key) => isWanted(funcid, key),
      (key, record) => {
        if (funcid === SNAPSHOTS) deliverSnapshot(key, record as SnapshotRecord)
        else deliver(funcid, key, record)
      },
    )
  }

  return {
    want(funcid, keys, onSent) {
      holdings.want(funcid, keys)
      if (onSent) awaitingAnswer.push(onSent)
      if (!isStarted) void connection.open()
      isStarted = true
    },
    release: holdings.release,
    isConnected: connection.isReady,
    reconnect() {
      if (isStarted) void connection.open()
    },
    close: connection.close,
  }
}
