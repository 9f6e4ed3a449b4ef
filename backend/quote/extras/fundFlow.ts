import { number, text } from '../../http/call'
import { inPieces } from '../../market/inPieces'
import { fraction } from '../../market/random'
import type { Security } from '../../market/security'
import { dateOfIndex } from '../../market/time/rules'
import { boughtPart } from '../../market/trading/sides'
import { round } from '../numbers'
import type { Answer } from '../routes'
import type { QuoteSource } from '../source'

/** What part of the turnover orders of each size make. */
const sizes = { super_grp: 0.18, large_grp: 0.24, medium_grp: 0.31, little_grp: 0.27 }

interface Traded {
  volume: number
  turnover: number
  /** The change from the close before, as a part of that. */
  change: number
  /** The part that was bought, as the outer volume tells. */
  bought: number
}

/** Large orders follow the price and small ones stand against it; all together bring in what was bought. */
function flowOf({ seed }: Security, dayIndex: number, traded: Traded) {
  const { volume, turnover, change, bought } = traded
  const orders = Object.entries(sizes).map(([name, share], index) => {
    const lean = (index < 2 ? 1 : -1) * Math.max(-0.2, Math.min(0.2, change * 3))
    return { name, share, lean: lean + (fraction(seed, dayIndex, index, 171) - 0.5) * 0.12 }
  })
  const mean = orders.reduce((sum, { share, lean }) => sum + share * lean, 0)
  // Where nearly all was bought, or sold, the sizes can hardly differ.
  const room = 2 * Math.min(bought, 1 - bought)
  const groups = orders.map(({ name, share, lean }) => {
    const part = bought + (lean - mean) * room
    const [money, amount] = [turnover * share, volume * share]
    return [
      name,
      {
        turnover_in: Math.round(money * part),
        turnover_out: Math.round(money * (1 - part)),
        amount_in: Math.round(amount * part),
        amount_out: Math.round(amount * (1 - part)),
      },
    ] as const
  })
  return Object.fromEntries(groups) as Record<keyof typeof sizes, (typeof groups)[0][1]>
}

type Flow = ReturnType<typeof flowOf>

const mainNet = ({ super_grp, large_grp }: Flow) =>
  super_grp.turnover_in + large_grp.turnover_in - super_grp.turnover_out - large_grp.turnover_out

function flowOfDay({ bars, market }: QuoteSource, security: Security, dayIndex: number) {
  const bar = bars.dayBar(security, dayIndex)
  if (!bar) return flowOf(security, dayIndex, { volume: 0, turnover: 0, change: 0, bought: 0.5 })
  const change = bar.close / bar.previous - 1
  return flowOf(security, dayIndex, {
    ...bar,
    change,
    bought: boughtPart(market, security, dayIndex),
  })
}

function sumOfDays(source: QuoteSource, security: Security, today: number, count: number) {
  const days = Array.from({ length: count }, (_, back) => today - back)
  const main_net_in = days.reduce((sum, day) => sum + mainNet(flowOfDay(source, security, day)), 0)
  const turnover = days.reduce(
    (sum, day) => sum + (source.bars.dayBar(security, day)?.turnover ?? 0),
    0,
  )
  return { main_net_in, main_net_in_rate: turnover ? round((main_net_in / turnover) * 100, 2) : 0 }
}

const LONGEST = 20

/** What was bought on each day takes a while to count, once. */
export const prepareFlow = (source: QuoteSource, key: string) => inPieces(flowsOf(source, key))

function* flowsOf(source: QuoteSource, key: string) {
  const security = source.market.universe.find(key)
  if (!security) return
  const today = source.market.moment(security).dayIndex
  for (let back = 0; back < LONGEST; back++) yield flowOfDay(source, security, today - back)
}

/** The record of the present day, with the sums of the last days. */
export function presentFlow(source: QuoteSource, key: string) {
  const security = source.market.universe.find(key)
  if (!security) return undefined
  const today = source.market.moment(security).dayIndex
  return {
    prod_code: key,
    hq_type_code: `${security.market}.${security.type}`,
    ...flowOfDay(source, security, today),
    ext_data5_grp: sumOfDays(source, security, today, 5),
    ext_data10_grp: sumOfDays(source, security, today, 10),
    ext_data20_grp: sumOfDays(source, security, today, LONGEST),
  }
}

export const dailyFlows: Answer = (source, params) => {
  const security = source.market.universe.find(text(params, 'prod_code'))
  if (!security) return { data: { fundflow_daily_grp: [] } }
  const today = source.market.moment(security).dayIndex
  const count = number(params, 'data_count', 5)
  return {
    data: {
      fundflow_daily_grp: Array.from({ length: count }, (_, index) => {
        const dayIndex = today - count + 1 + index
        return { date: dateOfIndex(security, dayIndex), ...flowOfDay(source, security, dayIndex) }
      }),
    },
  }
}
