import { log } from '@/app_shell/utils/log'
import type { SnapshotRecord } from '@/contract/security'
import { beginMarketDay, catchUpOnMarketDays } from '../marketReset'
import { inBackground } from '../requests'
import { deliverSnapshot, type Source } from '../snapshot/deliverSnapshot'
import type { SubscriptionFunction } from '../types'
import { forgetRecords, subscribersOf } from '../wantedCodes'
import type { Connection } from './connection'
import { createHoldings } from './holdings'
import type { QuoteClientEvents } from './quoteClient'

/** What a quote client does when its connection comes, goes or begins a new day, whatever that connection speaks. */
export function createFeed(
  connection: Pick<Connection, 'isReady' | 'send'>,
  events: QuoteClientEvents,
) {
  const holdings = createHoldings(connection)
  let wasReady = false
  let wasLost = false
  let awaitingAnswer: (() => void)[] = []
  /** The present connection. */
  let source = newSource()

  /** It is over when it is lost, closed, or followed by the next one. */
  function newSource(): Source {
    const own: Source = { isOver: () => source !== own || !connection.isReady() }
    return own
  }

  /** What came until now is no longer the present, and the server has to be asked for everything. */
  function subscribeAnew(isNewDay = false) {
    log('准备重连websocket')
    for (const [funcid, keys] of holdings.wanted) forgetRecords(funcid, keys, isNewDay)
    holdings.renew()
  }

  function tellReturn() {
    const subscribers = [...holdings.wanted].flatMap(([funcid, keys]) => [
      ...subscribersOf(funcid, keys),
    ])
    for (const subscriber of new Set(subscribers)) subscriber.onReturn?.()
  }

  return {
    want(funcid: SubscriptionFunction, keys: readonly string[], onSent?: () => void) {
      holdings.want(funcid, keys)
      if (onSent) awaitingAnswer.push(onSent)
    },
    release: holdings.release,
    isWanted: (funcid: SubscriptionFunction, key: string) =>
      holdings.wanted.get(funcid)?.has(key) === true,
    /** Hands over what the present connection tells of a code. */
    deliver: (key: string, snapshot: SnapshotRecord) => deliverSnapshot(key, snapshot, source),

    onReady() {
      source = newSource()
      if (wasReady) subscribeAnew()
      else holdings.renew()
      events.onReady()
      if (wasReady) tellReturn()
      if (wasReady || wasLost) inBackground(catchUpOnMarketDays())
      wasReady = true
    },
    onLost() {
      wasLost = true
      events.onLost()
    },
    onReset(markets: string[]) {
      subscribeAnew(true)
      void beginMarketDay(markets)
    },
    /** The server has answered a request. */
    onAnswer() {
      const callbacks = awaitingAnswer
      awaitingAnswer = []
      for (const callback of callbacks) queueMicrotask(callback)
    },
  }
}
