/*
 * Connects the messages that terminals send over a socket with the rows that they get back. Most
 * subscriptions go through one helper, which remembers the items of each connection, answers a new
 * subscription at once and repeats on a timer until the connection closes. Alerts and spreads need
 * state of their own beside it: the listeners that share a user's alerts, and the spreads that
 * earlier queries described. A spread's query must therefore come before its subscription has
 * anything to push.
 */
import type { SpreadQuery } from '@/contract/spreads'
import type { Interference } from '../../http/server'
import type { Connection, SocketFunction } from '../socket'
import type { QuoteSource } from '../source'
import type { Alerts } from './alerts'
import { extendedTable } from './extendedHours'
import { prepareFlow, presentFlow } from './fundFlow'
import { signalPushes } from './signals'
import { followSpread, type Spread } from './spreads'
import { userIndexRow } from './userIndexes'

const SUBSCRIBE = 1

/** Under this path the query can be made to go wrong, as a call can. */
const spreadCall = {
  method: 'SOCKET',
  origin: '',
  path: '/quote/qsp/qsp_price_diff_query',
  headers: {},
  params: {},
  body: '',
}

/**
 * A subscription that sends its rows now and then again: one timer a connection, over everything that
 * the terminal holds of the function at the time.
 */
function repeated(every: number, send: (connection: Connection, items: string[]) => void) {
  // Each call of repeated has its own map, so a connection has a separate timer for each function.
  // The weak keys let the sets go with their connections.
  const held = new WeakMap<Connection, Set<string>>()
  return (connection: Connection, items: string[], isOn: boolean) => {
    let known = held.get(connection)
    if (!known) {
      const all = new Set<string>()
      held.set(connection, (known = all))
      // The set is copied at each tick, so a subscription that changes while an asynchronous send
      // is waiting does not disturb its loop. The timer also runs on when the set is empty, so
      // send must cope with no items.
      const timer = setInterval(() => send(connection, [...all]), every)
      connection.onClose(() => clearInterval(timer))
    }
    for (const item of items) {
      if (isOn) known.add(item)
      else known.delete(item)
    }
    // Only the items just asked for are sent now; those held from before wait for the timer.
    if (isOn) send(connection, items)
  }
}

/** What terminals subscribe besides plain snapshots. */
export function socketFunctions(
  source: QuoteSource,
  alerts: Alerts,
  interfere: Interference,
): Record<string, SocketFunction> {
  const codes = (body: Record<string, unknown>) => (body.en_prod_code as string[]) ?? []
  // Any other value of sub_type, or none, takes the codes back.
  const isOn = (body: Record<string, unknown>) => body.sub_type === SUBSCRIBE

  const flows = repeated(3000, async (connection, keys) => {
    for (const key of keys) {
      // Works through the days in pieces before presentFlow sums the same days in one go. A key
      // without a security yields no row and is skipped.
      await prepareFlow(source, key)
      const row = presentFlow(source, key)
      if (!row) continue
      connection.send(
        'fundflow_order_snapshot',
        JSON.stringify({ fundflow_order_snapshot_grp: [row] }),
      )
    }
  })

  const extended = repeated(5000, (connection, keys) => {
    if (!keys.length) return
    const table = extendedTable(source, keys)
    connection.send('snapshot_prepost', JSON.stringify({ snapshot_prepost: table }))
  })

  const signals = signalPushes(source)

  const indexes = repeated(1000, (connection, keys) => {
    for (const key of keys) {
      const row = userIndexRow(source, key)
      if (row) connection.send('qsp_index_snapshot', JSON.stringify({ qsp_index_snapshot: [row] }))
    }
  })

  /** Alerts strike once: all terminals of their user hear of it then, whichever of them has asked. */
  const listeners = new Set<Connection>()
  // An alert that strike has returned is marked as told and will not come back on another
  // terminal's turn, so it has to reach all listeners here. As send is taken off its connection,
  // it must work without its this.
  const strikes = repeated(1000, (connection, keys) => {
    for (const alert of alerts.strike(connection.userId, keys)) {
      const push = JSON.stringify({ qsp_alert: [alert] })
      for (const { userId, send } of listeners)
        if (userId === connection.userId) send('qsp_alert', push)
    }
  })

  // The connection joins the listeners before strikes runs, since that checks at once and the
  // asking terminal would miss its own alert. Taking codes back does not end the listening: the
  // terminal still hears what strikes for its user's other terminals until it closes.
  function subscribeAlerts(connection: Connection, body: Record<string, unknown>) {
    if (!listeners.has(connection)) connection.onClose(() => listeners.delete(connection))
    listeners.add(connection)
    strikes(connection, codes(body), isOn(body))
  }

  // A spread is followed under the code of the last query that described it.
  const spreads = new WeakMap<Connection, Map<string, Spread>>()
  // The spread is looked up at every push, so a new query under the same code takes over without a
  // new subscription. Codes that no query has described are passed over.
  const spreadPushes = repeated(3000, (connection, codes) => {
    for (const code of codes) {
      const record = spreads.get(connection)?.get(code)?.changes()
      if (!record) continue
      const [prod_code, hq_type_code] = code.split('.')
      const row = { prod_code, hq_type_code, ...record }
      connection.send('qsp_price_diff', JSON.stringify({ qsp_price_diff: [row] }))
    }
  })

  function querySpread(connection: Connection, query: SpreadQuery) {
    const followed = spreads.get(connection) ?? new Map<string, Spread>()
    const spread = followSpread(source, query)
    spreads.set(connection, followed.set(query.prod_code, spread))
    // The spread is already stored when the answer is handed over as a callback, so a later query
    // can replace it before the callback runs.
    interfere(spreadCall, () => {
      // An answer does not say which query it is for.
      if (followed.get(query.prod_code) !== spread) return
      const row = { prod_code: query.prod_code.split('.')[0], ...spread.whole() }
      connection.send('qsp_price_diff', JSON.stringify({ qsp_price_diff: [row] }), 'answer')
    })
  }

  return {
    qsp_index_subscribe: (connection, body) => indexes(connection, codes(body), isOn(body)),
    qsp_alert_subscribe: subscribeAlerts,
    qsp_price_diff_subscribe: (connection, body) =>
      spreadPushes(connection, codes(body), isOn(body)),
    qsp_price_diff_query: (connection, body) =>
      querySpread(connection, body as unknown as SpreadQuery),
    subscribe_fundflow: (connection, body) => flows(connection, codes(body), isOn(body)),
    subscribe_prepost: (connection, body) => extended(connection, codes(body), isOn(body)),
    subscribe_signal_by_market(connection, body) {
      // Only the first market of the list is followed.
      const [market] = body.hq_type_code as string[]
      signals(connection, market!, body.anomaly_signal_type as number[], isOn(body))
    },
  }
}
