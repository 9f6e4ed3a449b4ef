import { list, number } from '../../http/call'
import { limitsOf, unitOf } from '../../market/closes'
import { hash } from '../../market/random'
import { typeCodeOf, type Security } from '../../market/security'
import { round } from '../numbers'
import type { Answer } from '../routes'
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
  [26, '大买单试盘', '万股', 0],
  [27, '大卖单试盘', '万股', 0],
  [28, '涨停撤单', '万股', 0],
  [29, '急速上涨', '%', 2],
  [30, '急速下跌', '%', 2],
  [31, '大幅高开', '%', 2],
  [32, '大幅低开', '%', 2],
  [33, '买一剩余大', '万股', 0],
  [34, '卖一剩余大', '万股', 0],
  [35, '竞价抢筹', '%', 2],
  [36, '竞价砸盘', '%', 2],
]

export const signalCatalogue: Answer = () => ({
  data: signals.map(([anomaly_signal_type, anomaly_signal_name]) => ({
    anomaly_signal_type,
    anomaly_signal_name,
  })),
})

/** The result of a signal has the signal's own number; `candle_period` holds its decimals. */
export const signalFormats: Answer = () => ({
  data: {
    anomaly_signal_format_grp: signals.map(([type, , format_suffix, candle_period]) => ({
      anomaly_signal_result_key: type,
      candle_period,
      format_suffix,
    })),
  },
})

/** One signal comes in a market every so many ms. */
export const signalSpacing = 4000

export interface Signal {
  prod_code: string
  prod_name: string
  hq_type_code: string
  time: number
  anomaly_signal_type: number
  anomaly_signal_result_grp: {
    anomaly_signal_result_key: number
    anomaly_signal_result_value: number
  }[]
}

function valueOf(security: Security, type: number, seed: number, source: QuoteSource): number {
  const { previous } = source.market.quote(security)
  const unit = signals.find(([one]) => one === type)?.[2]
  if (type === 5 || type === 6)
    return limitsOf(security, previous)[type === 5 ? 1 : 0] / unitOf(security)
  if (unit === '%') return round(1 + (seed % 600) / 100, 2)
  return 20 + (seed % 900)
}

/** The signal that falls on a slot of time; its security and its kind follow from the slot. */
function signalAt(
  source: QuoteSource,
  market: string,
  slot: number,
  types: number[],
): Signal | undefined {
  const seed = hash(slot, market.length, market.charCodeAt(3))
  const members = source.market.universe.ofMarket(market).filter(({ region }) => region >= 0)
  const security = members[seed % members.length]
  const type = types[(seed >>> 8) % types.length]
  if (!security || type === undefined) return undefined
  const time = new Date(slot * signalSpacing)
  return {
    prod_code: security.code,
    prod_name: security.name,
    hq_type_code: typeCodeOf(security),
    time: time.getUTCHours() * 10_000 + time.getUTCMinutes() * 100 + time.getUTCSeconds(),
    anomaly_signal_type: type,
    anomaly_signal_result_grp: [
      {
        anomaly_signal_result_key: type,
        anomaly_signal_result_value: valueOf(security, type, seed, source),
      },
    ],
  }
}

const slotOf = (time: number) => Math.floor(time / signalSpacing)

export const presentSignal = (source: QuoteSource, market: string, types: number[]) =>
  signalAt(source, market, slotOf(source.market.clock.now()), types)

/** The day's signals, newest first, from `start_pos` on. */
export const signalHistory: Answer = (source, params) => {
  const markets = list(params, 'en_prod_code')
  const types = list(params, 'anomaly_signal_type').map(Number)
  const now = source.market.clock.now()
  const opening = Math.floor(now / 86_400_000) * 86_400_000 + 9.25 * 3_600_000
  const start = number(params, 'start_pos')
  const count = number(params, 'data_count', 50)
  const found: Signal[] = []
  for (let place = start; place < start + count; place++) {
    const slot = slotOf(now) - Math.floor(place / markets.length)
    if (slot * signalSpacing < opening) break
    const signal = signalAt(source, markets[place % markets.length]!, slot, types)
    if (signal) found.push(signal)
  }
  return { data: { anomaly_signal_grp: found } }
}
