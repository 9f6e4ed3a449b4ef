/*
 * Replays one day of a security as a table with a row for each of its ticks. The ticks are folded
 * into a running quote, and a reader for each recorded field takes its value from every state of
 * that quote. Field names and readers are built from the same three lists in the same order,
 * because values are matched to names by place alone.
 */
import { NO_VALUE, type FieldValue } from '@/contract/security'
import { words } from '@/dictionaries/words'
import { list, number } from '../../http/call'
import { beatsPerMinute } from '../../market/day/beats'
import { listingIndex } from '../../market/history/tradedDays'
import type { Quote } from '../../market/quote'
import type { Security } from '../../market/security'
import { dayOfDate } from '../../market/time/calendar'
import { calendarFor, dateOfIndex } from '../../market/time/rules'
import { orderBookOf } from '../../market/trading/orderBook'
import { beatsOf } from '../../market/trading/ticks'
import { fieldReader, type Reading } from '../fields'
import type { Answer } from '../routes'
import type { QuoteSource } from '../source'

const levels = [1, 2, 3, 4, 5]

/** Recorded fields by those of a quote that they are read from. */
const named = (names: string) => words(names).map((name) => [name, name] as const)
/**
 * `buyprice` with `bid_price` gives `buyprice01` read from `bid_price1`, and so on to level 5.
 */
const ofBook = (name: string, field: string) =>
  levels.map((level) => [`${name}0${level}`, `${field}${level}`] as const)

/** Written as whole numbers of the last decimal. */
const asPrices = [
  ...named(`
    last_px open_px high_px low_px preclose_px px_change wavg_px up_px down_px vol_ratio
    dyn_pb_rate ttm_pe_rate
  `),
  ...ofBook('buyprice', 'bid_price'),
  ...ofBook('sellprice', 'offer_price'),
]
/** Written as whole hundredths. */
const asRates = named('px_change_rate turnover_ratio entrust_rate')
const asTheyAre = [
  ...named(`
    data_timestamp trade_status business_amount business_balance business_count current_amount
    business_amount_in business_amount_out shares_per_hand amplitude entrust_diff total_shares
    circulation_amount market_value circulation_value iopv debt_fund_value
  `),
  ...ofBook('buyvolume', 'bid_qty'),
  ...ofBook('sellvolume', 'offer_qty'),
]

/**
 * Must keep the order in which `pastSnapshots` builds its readers, or values end up under the
 * wrong names.
 */
const fields = [...asPrices, ...asRates, ...asTheyAre].map(([name]) => name)

/** The quote of a day after each of its trades. */
function quotesOf({ market }: QuoteSource, security: Security, dayIndex: number): Quote[] {
  // Supplies whatever does not depend on the day played; the rest is overwritten below.
  const present = market.quote(security)
  const path = market.path(security, dayIndex)
  const ticks = beatsOf(market, security, dayIndex)
  const open = ticks[0]?.price ?? path.previous
  // Reassigned at every tick, so each row builds on the one before and the ticks must be in order
  // of time. Prices of 10, 10.2 and 9.9 give highs of 10, 10.2, 10.2 and lows of 10, 10, 9.9.
  let quote: Quote = {
    ...present,
    path,
    moment: { ...present.moment, dayIndex, date: dateOfIndex(security, dayIndex) },
    hasPrice: true,
    previous: path.previous,
    open,
    high: open,
    low: open,
    volume: 0,
    turnover: 0,
    lateVolume: 0,
  }
  return ticks.map(
    ({ time, price, volume, turnover, change }) =>
      (quote = {
        ...quote,
        status: change ? 'TRADE' : 'OCALL',
        time,
        change,
        minute: Math.floor(change / beatsPerMinute),
        last: price,
        high: Math.max(quote.high, price),
        low: Math.min(quote.low, price),
        volume: quote.volume + volume,
        turnover: quote.turnover + turnover,
      }),
  )
}

function scaled(field: string, scale?: number) {
  const read = fieldReader(field)
  return (reading: Reading) => {
    const value = read(reading) as FieldValue
    // A missing value passes unscaled. Rounding removes what floating point leaves behind: 1.15 *
    // 100 is 114.99999999999999 and is written as 115.
    return scale && value !== NO_VALUE ? Math.round(Number(value) * scale) : value
  }
}

/** Every change of a day; none on a holiday, nor of a day that is still to come. */
export const pastSnapshots: Answer = (present, params) => {
  // Only the first code of the list is played.
  const [key = ''] = list(params, 'en_prod_code')
  const date = number(params, 'date')
  const { market } = present
  const security = market.universe.find(key)
  if (!security) return { data: { fields } }
  const dayIndex = calendarFor(security).indexAt(dayOfDate(date))
  const isKnown = dayIndex >= listingIndex(security) && dayIndex <= market.moment(security).dayIndex
  // For a date without trading the index belongs to another day, which shows once it is turned
  // back into a date. The answer then has field names but no rows.
  if (!isKnown || dateOfIndex(security, dayIndex) !== date) return { data: { fields } }

  // Volumes are compared with those of the days before the played one.
  const facts = market.facts(security, dayIndex)
  // The facts are taken once for all rows and put into a copy, so the live market keeps its own.
  const source = { ...present, market: { ...market, facts: () => facts } }
  const readers = [
    ...asPrices.map(([, field]) => scaled(field, 10 ** security.kind.decimals)),
    ...asRates.map(([, field]) => scaled(field, 100)),
    ...asTheyAre.map(([, field]) => scaled(field)),
  ]
  // Rows are keyed `s0`, `s1` and so on beside `fields`, in the order of the ticks.
  const rows = quotesOf(source, security, dayIndex).map((quote, index) => {
    const reading = { quote, key, source, book: orderBookOf(quote) }
    return [`s${index}`, readers.map((read) => read(reading))] as const
  })
  return { data: { fields, ...Object.fromEntries(rows) } }
}
