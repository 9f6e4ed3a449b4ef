import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { figureOrZero, isFigure, isPrice } from '@/dictionaries/market/values'
import { joinByTime } from '@/dictionaries/time/joinByTime'
import { groupValue } from '../../shared/businessGroups'
import { loadTicks, WHOLE_DAY } from './history'
import { secondOf, type Tick } from './ticks'
import type { TapeSource } from './useTape'

/** What two series had at a time (HHMMSS): a bid and an offer, a price and its yield. Either may have had nothing. */
export type BusinessTick = readonly [time: number, first?: number, second?: number]

const timeOf = ([time]: BusinessTick) => time
const priceOf = (tick?: Tick) => (isFigure(tick?.price) ? tick.price : undefined)
const hasValue = ([, first, second]: BusinessTick) => first !== undefined || second !== undefined

const loadDay = (security: StockCodeKey, businessType?: number) =>
  loadTicks(security, { skipped: 0, size: WHOLE_DAY, businessType })

/** Tells of each quote whether it is later than all before it. */
function laterThanAll() {
  let latest = 0
  return ({ market_date = 0, data_timestamp }: SnapshotRecord) => {
    // With its century the number would be too long to be exact.
    const moment = (market_date % 1_000_000) * 1e9 + figureOrZero(data_timestamp)
    if (!figureOrZero(data_timestamp) || moment <= latest) return false
    latest = moment
    return true
  }
}

/** The day of two business types of a security, side by side. */
export function twoSeries(
  security: StockCodeKey,
  types: readonly [number, number],
): TapeSource<BusinessTick> {
  const isLater = laterThanAll()
  return {
    orderOf: timeOf,
    timeOf,
    async page() {
      const series = await Promise.all(types.map((type) => loadDay(security, type)))
      return joinByTime(series, ({ time }) => time)
        .map(({ time, items }): BusinessTick => [time, priceOf(items[0]), priceOf(items[1])])
        .filter(hasValue)
    },
    read(quote) {
      const [first, second] = types.map((type) => groupValue(quote, type))
      const row = [secondOf(quote.data_timestamp), first, second] as const
      return isLater(quote) && hasValue(row) ? row : undefined
    },
  }
}

/**
 * The day's deals with their turnover, at the prices of one business type or at the security's own. The first quote
 * makes no row: what was dealt until then is history.
 */
export function dealSeries(security: StockCodeKey, type?: number): TapeSource<BusinessTick> {
  const isLater = laterThanAll()
  let dealt: number | undefined
  return {
    orderOf: timeOf,
    timeOf,
    async page() {
      const ticks = await loadDay(security, type)
      return ticks.flatMap(({ time, price, balance }) =>
        isPrice(price) ? [[time, price, balance] as const] : [],
      )
    },
    read(quote) {
      if (!isLater(quote) && dealt !== undefined) return undefined
      const before = dealt
      dealt = figureOrZero(quote.business_balance)
      const price = groupValue(quote, type)
      if (before === undefined || dealt <= before || !isPrice(price)) return undefined
      return [secondOf(quote.data_timestamp), price, dealt - before]
    },
  }
}
