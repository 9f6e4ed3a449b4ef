/*
 * Serves the signals of unusual trading: their names, how their results are written, the day's
 * list by pages, and live pushes. History and pushes both ask `signalsOf` with a map from names to
 * wanted types, and share one record layout. Each connection keeps its own map and a mark of the
 * time up to which it has been served.
 */
import {
  BOND_DEVIATION,
  deviationKeys,
  YIELD_KEY,
  type AnomalySignalRecord,
} from '@/contract/signals'
import { list, number } from '../../http/call'
import { typeCodeOf } from '../../market/security'
import { signalsOf } from '../../market/signals'
import type { Signal } from '../../market/signals/signal'
import { timestampOf } from '../../market/time/moments'
import { round } from '../numbers'
import type { Answer } from '../routes'
import type { Connection } from '../socket'
import type { QuoteSource } from '../source'

/** What can strike about a security: the number of the signal, its name, its unit, its decimals. */
const signals: [type: number, name: string, unit: string, decimals: number][] = [
  [0, '有大买盘', '', 0],
  [1, '有大卖盘', '', 0],
  [2, '步入低谷', '%', 2],
  [3, '高位冲涨', '%', 2],
  [4, '低位冲跌', '%', 2],
  [5, '封涨停板', '', 2],
  [6, '封跌停板', '', 2],
  [7, '打开涨停', '', 2],
  [8, '打开跌停', '', 2],
  [9, '火箭发射', '%', 2],
  [10, '低位反弹', '%', 2],
  [11, '冲高回落', '%', 2],
  [12, '大笔买入', '', 0],
  [13, '大笔卖出', '', 0],
  [14, '拉升指数', '%', 2],
  [15, '打压指数', '%', 2],
  [18, '区间放量[涨]', '%', 2],
  [19, '区间放量[跌]', '%', 2],
  [24, '涨停试盘', '', 2],
  [25, '跌停试盘', '', 2],
  [26, '大买单试盘', '万股', 1],
  [27, '大卖单试盘', '万股', 1],
  [28, '涨停撤单', '万股', 1],
  [29, '急速上涨', '%', 2],
  [30, '急速下跌', '%', 2],
  [31, '大幅高开', '%', 2],
  [32, '大幅低开', '%', 2],
  [33, '买一剩余大', '万股', 1],
  [34, '卖一剩余大', '万股', 1],
  [35, '竞价抢筹', '%', 2],
  [36, '竞价砸盘', '%', 2],
]

type Format = [key: number, unit: string, decimals: number]

/** The result of a signal has the signal's own number; a bond's trade has several of its own. */
const formats: Format[] = [
  ...signals.map(([type, , unit, decimals]): Format => [type, unit, decimals]),
  [YIELD_KEY, '%', 4],
  ...Object.values(deviationKeys).flatMap(([points, percent, count]): Format[] => [
    [points, 'BP', 2],
    [percent, '%', 4],
    [count, '次', 0],
  ]),
]

/**
 * Bond deviations are added here only, since their results are written under several keys instead
 * of the signal's own number.
 */
export const signalCatalogue: Answer = () => ({
  data: [...signals, [BOND_DEVIATION, '债券成交偏离']].map(([type, name]) => ({
    anomaly_signal_type: type,
    anomaly_signal_name: name,
  })),
})

/**
 * The third item of a format, its number of decimals, is sent under the name `candle_period`.
 */
export const signalFormats: Answer = () => ({
  data: {
    anomaly_signal_format_grp: formats.map(([key, format_suffix, candle_period]) => ({
      anomaly_signal_result_key: key,
      candle_period,
      format_suffix,
    })),
  },
})

const recordOf = ({ security, type, time, results, price }: Signal): AnomalySignalRecord => ({
  prod_code: security.code,
  prod_name: security.name,
  hq_type_code: typeCodeOf(security),
  time: Math.floor(timestampOf(time) / 1000),
  anomaly_signal_type: type,
  anomaly_signal_result_grp: results.map(([key, value]) => ({
    anomaly_signal_result_key: key,
    anomaly_signal_result_value: round(value),
  })),
  last_px: price,
})

/** The day's signals, newest first, from `start_pos` on. */
export const signalHistory: Answer = ({ market }, params) => {
  // The same types apply to every code asked for. They arrive as text and become numbers to match
  // the signals' types.
  const types = list(params, 'anomaly_signal_type').map(Number)
  const wanted = new Map(list(params, 'en_prod_code').map((name) => [name, types]))
  const start = number(params, 'start_pos')
  const end = start + number(params, 'data_count', 50)
  // The order is turned before cutting, so that a start of 0 gives the newest. A start beyond the
  // last signal gives an empty page.
  const page = signalsOf(market, wanted).reverse().slice(start, end)
  return { data: { anomaly_signal_grp: page.map(recordOf) } }
}

/**
 * Milliseconds between two looks for new signals, on a timer that each connection has for itself.
 */
const PUSH_EVERY = 250

/** Pushes each signal once, as its time comes. Answers how a terminal takes up some types of a market, or drops them. */
export function signalPushes({ market }: QuoteSource) {
  function follow(connection: Connection) {
    // The caller changes this very map, and the timer reads it at its next look, so no restart is
    // needed.
    const wanted = new Map<string, number[]>()
    let sentUntil = market.clock.now()
    // Looking for signals and moving the mark have to happen at one time of the clock; a signal
    // falling between them would never be sent.
    const catchUp = () =>
      market.clock.hold(() => {
        for (const signal of signalsOf(market, wanted, sentUntil)) {
          const data = { anomaly_signal_grp: [recordOf(signal)] }
          connection.send('anomaly_signal_grp', JSON.stringify(data))
        }
        sentUntil = market.clock.now()
      })
    const timer = setInterval(catchUp, PUSH_EVERY)
    // Without this the timer would go on sending to a closed connection.
    connection.onClose(() => clearInterval(timer))
    return { wanted, catchUp }
  }

  // Held weakly, so that an entry does not keep a closed connection in memory.
  const followers = new WeakMap<Connection, ReturnType<typeof follow>>()
  return (connection: Connection, name: string, types: number[], isOn: boolean) => {
    if (!followers.has(connection)) followers.set(connection, follow(connection))
    // Looking before the change also sends what is due under the old choice, so dropping a type
    // loses nothing that had already come.
    const { wanted, catchUp } = followers.get(connection)!
    // What lies before a subscription is history.
    catchUp()
    // Given types are taken out first, so asking twice adds no duplicates: with 1 and 2 followed,
    // turning on 2 and 3 gives 1, 2, 3, and turning them off leaves 1.
    const others = (wanted.get(name) ?? []).filter((type) => !types.includes(type))
    wanted.set(name, isOn ? [...others, ...types] : others)
  }
}
