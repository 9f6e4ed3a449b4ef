import { findSignIn } from '@/app_shell/network/signIn'
import { log } from '@/app_shell/utils/log'
import type { SnapshotRecord } from '@/contract/security'
import type { QuoteServer } from '@/contract/servers'
import { sharesDayWith } from '../marketReset'
import type { ToldQuotes } from '../snapshot/parseSnapshot'
import { SNAPSHOTS, type SubscriptionFunction } from '../types'
import { deliver } from '../wantedCodes'
import { createConnection } from './connection'
import { createFeed } from './feed'
import { kindOfPush, readFrame, resetMarketsOf } from './pushFrames'
import type { CreateQuoteClient } from './quoteClient'

/** With the sign-in data of this moment: a token of the start may have been replaced since. */
async function addressOf({ ws, app_key }: QuoteServer): Promise<string> {
  const login = await findSignIn()
  if (!login) throw new Error('Quote servers need a signed-in user.')
  const { userInfo, refresh_token } = login
  const query = { auth_id: userInfo.userId, tocken: refresh_token, app_key: String(app_key) }
  return `${ws as string}?${new URLSearchParams(query)}`
}

/** So long, in ms, a push may be on its way. */
const LONGEST_WAY = 10_000

/** The client of one server's WebSocket. */
export const createQuoteWebsocket: CreateQuoteClient = (server, events) => {
  let isStarted = false
  /** What the present connection has told of what is wanted, by function. */
  const told = new Map<SubscriptionFunction, ToldQuotes>()

  function toldOf(funcid: SubscriptionFunction) {
    if (!told.has(funcid)) told.set(funcid, new Map())
    return told.get(funcid)!
  }

  /** Other markets go on, and their pushes hold only what has changed. */
  function forgetDayOf(markets: string[]) {
    const isOver = sharesDayWith(markets)
    for (const quotes of told.values())
      for (const key of quotes.keys()) if (isOver(key)) quotes.delete(key)
  }

  const connection = createConnection({
    address: () => addressOf(server),
    onReady() {
      told.clear()
      feed.onReady()
    },
    onFrame,
    onLost: () => feed.onLost(),
  })
  const feed = createFeed(connection, events)

  function onFrame(text: string) {
    const frame = readFrame(text)
    if (!frame) return false
    const markets = resetMarketsOf(frame)
    if (markets) {
      log(text)
      forgetDayOf(markets)
      feed.onReset(markets)
    }
    const { funcid, payload, read } = kindOfPush(frame)
    const data = frame.data?.[payload]
    if (!data) feed.onAnswer()
    else
      read(
        data,
        // Another server may quote the same: each is heard on what was asked of it.
        (key) => feed.isWanted(funcid, key),
        (key, record) => {
          if (funcid === SNAPSHOTS) feed.deliver(key, record as SnapshotRecord)
          else deliver(funcid, key, record)
        },
        toldOf(funcid),
      )
    return true
  }

  return {
    want(funcid, keys, onSent) {
      feed.want(funcid, keys, onSent)
      if (!isStarted) void connection.open()
      isStarted = true
    },
    release(funcid, keys) {
      feed.release(funcid, keys)
      // Who is back at once may get a push that was on its way: it holds only what has changed.
      setTimeout(() => {
        for (const key of keys) if (!feed.isWanted(funcid, key)) told.get(funcid)?.delete(key)
      }, LONGEST_WAY)
    },
    isConnected: connection.isReady,
    reconnect() {
      if (isStarted) void connection.open()
    },
    close: connection.close,
  }
}
