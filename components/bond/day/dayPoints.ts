import { dealSeries, twoSeries } from '@/components/quotes/detail/tape/businessTicks'
import { secondOf } from '@/components/quotes/detail/tape/ticks'
import type { TapeSource } from '@/components/quotes/detail/tape/useTape'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { StockCodeKey } from '@/contract/security'
import { isExchangeBond } from '@/dictionaries/market/recordTests'
import { type Measure, quoteTypes } from '../codes'
import { type DayAxis, minuteOf } from './dayAxis'

/** The values of a chart's lines at a time (HHMMSS). */
export interface DayRow {
  time: number
  values: readonly (number | undefined)[]
  /** The times of values that have stood since before `time`. */
  ownTimes?: readonly (number | undefined)[]
}

export interface DayPoint extends Pick<DayRow, 'values'> {
  /** Where the value of each line stands along the axis. */
  positions: readonly number[]
}

const timeOf = ({ time }: DayRow) => time

/** The group that has a bond's deals; an exchange has no groups. */
export const dealTypeOf = (bond: StockCodeKey, measure: Measure) =>
  isExchangeBond(bond) ? undefined : measure

const withoutDeals = ['ENDTR', 'OCALL', 'START']

/** The last deal of every minute so far, and then each new one. */
export function dealRows(bond: StockCodeKey, measure: Measure): TapeSource<DayRow> {
  const type = dealTypeOf(bond, measure)
  const deals = dealSeries(bond, type)
  return {
    orderOf: timeOf,
    timeOf,
    async page(newer, size) {
      const rows = await deals.page(newer, size)
      return rows
        .filter(([time], i) => minuteOf(time) !== minuteOf(rows[i + 1]?.[0] ?? NaN))
        .map(([time, price]) => ({ time, values: [price] }))
    },
    read(quote) {
      const deal = deals.read(quote)
      const status = groupValue<string>(quote, type, 'trade_status') ?? quote.trade_status ?? ''
      return deal && !withoutDeals.includes(status)
        ? { time: deal[0], values: [deal[1]] }
        : undefined
    },
  }
}

/** Every best bid and best offer. */
export function quoteRows(bond: StockCodeKey, measure: Measure): TapeSource<DayRow> {
  const types = quoteTypes[measure]
  const sides = twoSeries(bond, types)
  return {
    orderOf: timeOf,
    timeOf,
    page: async (newer, size) =>
      (await sides.page(newer, size)).map(([time, ...values]) => ({ time, values })),
    read(quote) {
      const [time, ...values] = sides.read(quote) ?? []
      const ownTime = (type: number) =>
        groupValue(quote, type, 'market_date') === quote.market_date
          ? secondOf(groupValue(quote, type, 'data_timestamp'))
          : undefined
      return time === undefined ? undefined : { time, values, ownTimes: types.map(ownTime) }
    },
  }
}

/** The rows that have a position on the axis. */
export function pointsOf(rows: readonly DayRow[], axis: DayAxis): DayPoint[] {
  const points: DayPoint[] = []
  for (const { time, values, ownTimes } of rows) {
    const at = axis.positionOf(time)
    if (at === undefined) continue
    if (axis.isByMinute && points.at(-1)?.positions[0] === at) points.pop()
    const positions = values.map(
      (_, line) => (ownTimes && axis.positionOf(ownTimes[line] ?? time)) ?? at,
    )
    points.push({ values, positions })
  }
  return points
}
