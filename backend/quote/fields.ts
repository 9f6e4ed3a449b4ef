/*
 * Turns a quote into the values of its named fields: each name leads to a function from a reading
 * to a number, a text or an object, with NO_VALUE where the security or the hour has nothing to
 * tell. fieldReader picks that function, but a field from the security's own pricing goes first.
 * Wrappers such as traded, ofShare and ofContract hold the conditions, so the readers inside them
 * can rely on a price, shares or a contract. Differences and ratios are taken in the security's
 * own price units, and price() converts on the way out. A reading keeps its book, minute and ticks
 * once they are made, so fields read through the same reading share them and it must stay with one
 * state of its quote.
 */
import { NO_VALUE, type FieldValue } from '@/contract/security'
import { IsUSA } from '@/dictionaries/market/keyTests'
import { dateOfIndex, shownPrice } from '../market'
import { volumeOfBeat } from '../market/day/beats'
import { limitsOf, unitOf } from '../market/history/closes'
import { reportsAt } from '../market/history/reporting'
import { isFree } from '../market/history/tradedDays'
import { yieldOfPrice } from '../market/models/bonds'
import type { Quote } from '../market/quote'
import { deviation } from '../market/random'
import { isContract, isConvertible, isFuture, isIndex, type Security } from '../market/security'
import { companyOf, growthOf, indexFiguresOf, yearsOf } from '../market/shares'
import { dayOfDate } from '../market/time/calendar'
import { minuteAfter, timestampOf } from '../market/time/moments'
import { beijingSpans } from '../market/time/timeline'
import {
  hasSummedOrders,
  orderBookOf,
  summedOrdersOf,
  type Level,
  type OrderBook,
} from '../market/trading/orderBook'
import { boughtVolume } from '../market/trading/sides'
import { beatsOf, type Tick } from '../market/trading/ticks'
import { businessGroups } from './businessGroups'
import { premiumOf } from './derived'
import { historicVolatility } from './historicVolatility'
import { interestAt } from './interest'
import { lastNetValue, netValueOf } from './netValue'
import {
  changeUnitOf,
  hasLeadingLine,
  leadingLine,
  meanOf,
  moneyOf,
  percent,
  round,
} from './numbers'
import { settlementOf } from './settlement'
import type { QuoteSource } from './source'
import { floatOf, worthOf } from './worth'

/** A quote being read under a key, which may be that of a companion record. */
export interface Reading {
  quote: Quote
  /**
   * Code and market joined by a dot, and split at the last one, so a code may hold dots itself.
   */
  key: string
  source: QuoteSource
  /**
   * Filled by book() at full depth. A shorter book made for a single level is not kept here.
   */
  book?: OrderBook
  /**
   * The minute on the models' clock, which can differ from quote.minute. Filled when a family's
   * own field is computed.
   */
  minute?: number
  /**
   * The day's deals, made only when a family's own field asks for the time of the last one.
   */
  ticks?: Tick[]
}

type Read = (reading: Reading) => FieldValue | object

type PriceName = 'previous' | 'open' | 'high' | 'low' | 'last'

/**
 * With a unit of 100, a stored 1234 becomes 12.34. Nothing is rounded here, and a value that is
 * already a shown price must not pass through again.
 */
const price = ({ security }: Quote, value: number) => value / unitOf(security)

/** A value that only a traded security has. */
const traded =
  (read: (quote: Quote, reading: Reading) => number): Read =>
  (reading) =>
    reading.quote.hasPrice ? read(reading.quote, reading) : NO_VALUE

/** American shares are dealt before the opening, too: meanwhile their last close stands. */
const standsEarly = ({ status, security }: Quote) =>
  status === 'PRETR' && IsUSA({ finance_mic: security.market })

/** A value that such a share has before the opening, too. */
const standing =
  (read: (quote: Quote, reading: Reading) => number): Read =>
  (reading) =>
    reading.quote.hasPrice || standsEarly(reading.quote) ? read(reading.quote, reading) : NO_VALUE

/** What a change is measured from: yesterday's settlement for futures and options, else its close. */
const changeBase = ({ quote, source }: Reading) =>
  isContract(quote.security) ? source.market.previousSettlement(quote.security) : quote.previous

/**
 * Still in the security's units: px_change has to divide it, while px_change_rate sets it against
 * the same base and needs no conversion.
 */
const change = (reading: Reading) => reading.quote.last - changeBase(reading)

/**
 * Goes out without price(), because meanOf is already a shown price: wavg_ytm hands it straight to
 * yieldAt, which wants one. An index takes its leading line instead, if its members allow one.
 */
const average = traded((quote, { source: { sectors } }) => {
  const { security, previous } = quote
  if (!isIndex(security)) return meanOf(quote)
  return hasLeadingLine(security, sectors.membersOf(security))
    ? leadingLine(security, previous, sectors.breadthOf(security))
    : NO_VALUE
})

/** The change since a close some days ago. */
const changeSince = (days: number) =>
  traded((quote, { source }) => {
    const { security, moment } = quote
    const { dayIndex } = moment
    // Days are steps of the security's day index, not of the calendar. Close and last price are in
    // the same units, so their ratio needs no conversion.
    const close = source.market.closes.closeSince(security, dayIndex - days, dayIndex)
    return percent(quote.last - close, close)
  })

const changeInMinutes = (minutes: number) =>
  traded((quote) => {
    // The path has an entry a minute. Early in the day the start is held at entry 0: at minute 2,
    // the change over five minutes is measured from there.
    const before = quote.path.prices[Math.max(0, quote.minute - minutes)]!
    return percent(quote.last - before, before)
  })

/**
 * Turnovers run up over the day, so the difference of two entries is what was dealt between them.
 * The start is held at entry 0 as for the prices.
 */
const turnoverInMinutes = (minutes: number) =>
  traded((quote) =>
    Math.round(quote.turnover - quote.path.turnovers[Math.max(0, quote.minute - minutes)]!),
  )

/**
 * Amount first, then money. Undefined for a family without pricing or tallies, which sends
 * business_amount and business_balance back to the quote's own figures.
 */
const talliesOf = ({ security, volume, moment }: Quote) =>
  security.pricing?.().tallies?.(volume, moment.dayIndex)

/**
 * Makes the full book once for a reading. Whatever adds up a side must come through here, as a
 * shorter book would give too small a sum.
 */
const book = (reading: Reading) => (reading.book ??= orderBookOf(reading.quote))

const level =
  (side: keyof OrderBook, index: number, read: keyof Level): Read =>
  (reading) => {
    // A full book is used if there is one; otherwise just enough levels are made to reach this
    // one. That short book is not stored, or later sums over a side would miss levels.
    const found = (reading.book ?? orderBookOf(reading.quote, index + 1))[side][index]
    // A side may have fewer levels than the fifteen that have names.
    if (!found) return NO_VALUE
    // Only the price is in the security's units; an amount goes out as it is.
    return read === 'price' ? price(reading.quote, found.price) : found[read]
  }

/**
 * Wants a shown price, not one in units. Undefined for what is no bond, so callers add their own
 * fallback.
 */
const yieldAt = ({ security: { bond }, moment }: Quote, price: number) =>
  bond && round(yieldOfPrice(bond(), price, dayOfDate(moment.date)))

/** Four entries a level: price, amount, one that nobody fills, and a bond's yield. */
const sideText =
  (side: keyof OrderBook): Read =>
  (reading) => {
    // Levels are joined by the same comma as their entries, so whoever reads the text must step
    // through it by four.
    const { security } = reading.quote
    const { decimals } = security.kind
    const unit = unitOf(security)
    const levels = book(reading)[side]
    return levels
      .map(({ price, amount }) => {
        const shown = price / unit
        // With a unit of 100, two decimals, a price of 1234 and an amount of 500, a share gives
        // "12.34,500,0,". The last entry stays empty without a bond or at a price of zero, but its
        // comma must remain to keep the count of four.
        return `${shown.toFixed(decimals)},${amount},0,${(shown && yieldAt(reading.quote, shown)) || ''}`
      })
      .join(',')
  }

/**
 * Some securities have sums that reach beyond the book; for the others the levels of the book are
 * added up, and an empty side gives 0.
 */
const waiting = (reading: Reading, side: keyof OrderBook) =>
  hasSummedOrders(reading.quote.security)
    ? summedOrdersOf(reading.quote, side)
    : book(reading)[side].reduce((sum, { amount }) => sum + amount, 0)

/** A book shows only the nearest of them. */
const allWaiting = (reading: Reading, side: keyof OrderBook) =>
  waiting(reading, side) * (hasSummedOrders(reading.quote.security) ? 1 : 6)

/** Bids wait a little below the price, and offers above it. */
const waitingWorth =
  (side: keyof OrderBook, distance: number): Read =>
  (reading) => {
    const { security, volume, turnover } = reading.quote
    // The volume is a divisor below, so before the first deal the shown price has to serve.
    const isSummed = hasSummedOrders(security) && volume > 0
    // What one unit of the amount costs: the day's average paid, or the shown price times the
    // multiplier.
    const each = isSummed ? turnover / volume : shownPrice(reading.quote) * security.kind.multiplier
    // With 1000 waiting in summed orders at 20 each, bids at -0.02 come to 19600 and offers at
    // 0.02 to 20400.
    return Math.round(allWaiting(reading, side) * each * (1 + distance))
  }

/** An option may move by as much as its underlying may, or by a tenth of an index. */
function optionLimits(reading: Reading) {
  const { quote, source } = reading
  // The option's underlying must be set and be found in the universe; neither is checked.
  const underlying = source.market.quote(source.market.universe.find(quote.security.underlying!)!)
  // The limit is in per cent, and 10 stands in where the underlying has none.
  const part = (underlying.security.kind.limit || 10) / 100
  // The reach is an amount of the underlying's price, brought into the option's units. An
  // underlying that closed at 50 with a limit of 10 gives 5, or 500 at an option unit of 100.
  const reach = Math.round(price(underlying, underlying.previous) * part * unitOf(quote.security))
  const base = changeBase(reading)
  // Lower end first, as limit() picks by position. With a base of 300 and a reach of 500 the ends
  // are 1 and 800: the lower one stops at one unit, as an option's price cannot fall below zero.
  return [Math.max(1, base - reach), base + reach] as const
}

const limit =
  (which: 0 | 1): Read =>
  (reading) => {
    const { quote } = reading
    const { security, moment } = quote
    // Options come before the test of kind.limit, because their limits rest on the underlying's
    // kind and not on their own.
    if (security.call !== undefined) return price(quote, optionLimits(reading)[which])
    // On a free day there is no limit even for a kind that otherwise has one.
    if (!security.kind.limit || isFree(security, moment.dayIndex)) return NO_VALUE
    // Measured from the change base, so for a future from its settlement and not its close.
    return price(quote, limitsOf(security, changeBase(reading))[which])
  }

/** The present day counts once it has a price. What is new today has no other. */
const yearExtreme =
  (end: 'high' | 'low', join: typeof Math.max): Read =>
  ({ quote, source }) => {
    const past = source.market.yearRange(quote.security)[end]
    // Join must fit the end: Math.max for the high and Math.min for the low.
    const found = quote.hasPrice ? join(past, quote[end]) : past
    // If the past has no day and comes as an infinity, any price of today wins the join. Without a
    // price the infinity is caught here.
    return Number.isFinite(found) ? price(quote, found) : NO_VALUE
  }

/** A value that only shares have. */
const ofShare =
  (read: (quote: Quote) => number): Read =>
  ({ quote }) =>
    quote.security.shares ? read(quote) : NO_VALUE

/**
 * A worth of zero counts as none and gives NO_VALUE.
 */
const worth =
  (which: 'worth' | 'floatingWorth'): Read =>
  ({ quote, source }) =>
    Math.round(worthOf(source, quote)[which]) || NO_VALUE

/** Of a contract: what its open positions are worth. */
function marketValue(reading: Reading) {
  const { quote } = reading
  if (!isContract(quote.security)) return worth('worth')(reading)
  // 200 open positions at a shown price of 5.5 with a multiplier of 10 are worth 11000.
  return Math.round(interest(reading) * shownPrice(quote) * quote.security.kind.multiplier)
}

/**
 * Gives factors, not amounts: eps multiplies the earnings per share by one of them, and two of the
 * price multiples divide by one.
 */
const earnedOf = ({ security, moment }: Quote) =>
  yearsOf(growthOf(security).profit, reportsAt(moment.date).part)

/** The price as a multiple of earnings or book value, which shares and their indices have. */
const multipleOf =
  (figure: 'earningsPerShare' | 'bookPerShare', scaleOf = (_: Quote) => 1): Read =>
  ({ quote, source }) => {
    const { security } = quote
    // An index with a pricing of its own, or of a kind without volume, gets no multiple.
    const isMarket = isIndex(security) && security.kind.volume > 0 && !security.pricing
    if (!security.shares && !isMarket) return NO_VALUE
    const figures = isMarket
      ? indexFiguresOf(security, source.sectors.membersOf(security))
      : companyOf(security)
    // At a price of 30, earnings of 2 and a scale of 0.75 the multiple is 30 / 2 / 0.75 = 20.
    return round(shownPrice(quote) / figures[figure] / scaleOf(quote), 2)
  }

const ofContract =
  (read: (reading: Reading) => number): Read =>
  (reading) =>
    isContract(reading.quote.security) ? read(reading) : NO_VALUE

/** Indices of currencies and bonds have no members that could be counted. */
const ofIndex =
  (read: (reading: Reading, members: number) => number): Read =>
  (reading) => {
    const { quote, source } = reading
    // False for what is no index and 0 for an index without members: both end in NO_VALUE, so
    // readers can divide by members.
    const members = isIndex(quote.security) && source.sectors.membersOf(quote.security).length
    return members ? read(reading, members) : NO_VALUE
  }

/** Before the opening nobody knows who will rise. */
const ofOpenIndex = (read: (reading: Reading, members: number) => number) =>
  ofIndex((reading, members) => (reading.quote.hasPrice ? read(reading, members) : NO_VALUE))

/**
 * Taken at the quote's minute, so it can move during the day. It must be defined before
 * quoteFields, which takes it as a value while it is being built.
 */
const interest = ({ quote, source }: Reading) =>
  interestAt(source, quote.security, quote.moment.dayIndex, quote.minute)

/** Read from the yield's own group where a bond has one, so that the two never differ. */
function yieldOf({ quote, source: { market } }: Reading, ofYields: PriceName, ofPrices = ofYields) {
  // The two names differ for high and low: a bond yields less the more it costs, so its highest
  // yield belongs to its lowest price. In the yield's own group the high is simply the high.
  const yields = quote.security.bond && market.universe.groupOf(quote.security, 1)
  if (yields) return price(quote, market.quote(yields)[ofYields])
  return yieldAt(quote, price(quote, quote[ofPrices])) ?? NO_VALUE
}

/**
 * Has no value before the opening. Fields that need yesterday's yield by then call yieldOf
 * directly.
 */
const bondYield = (ofYields: PriceName, ofPrices = ofYields) =>
  traded((_, reading) => yieldOf(reading, ofYields, ofPrices))

const bestYield =
  (side: keyof OrderBook): Read =>
  (reading) => {
    const best = book(reading)[side][0]?.price
    // An empty side and a price of zero both give NO_VALUE.
    return best ? (yieldAt(reading.quote, price(reading.quote, best)) ?? NO_VALUE) : NO_VALUE
  }

/**
 * Makes the numbered fields from 1 to 15, such as bid_price1, which reads index 0.
 */
const depth = (name: string, side: keyof OrderBook, read: keyof Level) =>
  Object.fromEntries(Array.from({ length: 15 }, (_, i) => [name + (i + 1), level(side, i, read)]))

/**
 * Used by standingField and quoteFields alike, so that a name is the same with and without a
 * quote.
 */
const names: Partial<Record<string, (key: string, security: Security) => string>> = {
  prod_code: (key) => key.slice(0, key.lastIndexOf('.')),
  prod_name: (_, { name }) => name,
  // Market first, then type: a key ending in ".XSHE" with the type "EM.ETF" gives "XSHE.EM.ETF".
  hq_type_code: (key, { type }) => `${key.slice(key.lastIndexOf('.') + 1)}.${type}`,
}

/** A field that needs no quote: a name, or one of the family's that never changes. */
export function standingField(name: string, key: string, security: Security) {
  const own = security.pricing?.().fields?.[name]
  // Undefined tells the caller that a quote is needed after all. A function of the family's hides
  // the plain name too, since it would go first in fieldReader.
  return typeof own === 'function' ? undefined : (own ?? names[name]?.(key, security))
}

/** Every field of a quote by its name on the wire. */
export const quoteFields: Record<string, Read> = {
  prod_code: ({ quote, key }) => names.prod_code!(key, quote.security),
  prod_name: ({ quote, key }) => names.prod_name!(key, quote.security),
  hq_type_code: ({ quote, key }) => names.hq_type_code!(key, quote.security),
  finance_mic: ({ key }) => key.slice(key.lastIndexOf('.') + 1),
  trade_status: ({ quote }) => quote.status,
  market_date: ({ quote }) => quote.moment.date,
  hq_market_date: ({ quote }) => quote.moment.date,
  // An exchange tells the time before it opens; dealers have no time until there is a deal.
  data_timestamp: ({ quote }) =>
    quote.hasPrice || quote.moment.rule.auction || standsEarly(quote)
      ? timestampOf(quote.time) || 1
      : 0,
  tick_size: ({ quote }) => quote.security.kind.decimals,
  px_precision: ({ quote }) => quote.security.kind.decimals,
  shares_per_hand: ({ quote }) =>
    isFuture(quote.security) ? quote.security.kind.multiplier : quote.security.kind.lot,
  special_marker: ({ quote }) => quote.security.marker,
  trade_mins: ({ quote }) => quote.minute,
  trade_section_grp: ({ quote }) =>
    quote.moment.rule.sections
      .map(({ open_time, close_time }) => `${open_time},${close_time}`)
      .join(','),
  // Whatever is priced from a currency pair names it itself.
  money_type: () => '',

  last_px: standing((quote) => price(quote, quote.last)),
  open_px: traded((quote) => price(quote, quote.open)),
  high_px: traded((quote) => price(quote, quote.high)),
  low_px: traded((quote) => price(quote, quote.low)),
  close_px: traded((quote) => price(quote, quote.last)),
  // Not wrapped in traded, as yesterday's close is known before the opening.
  preclose_px: ({ quote }) => price(quote, quote.previous),
  business_final_px: ({ quote }) => price(quote, quote.previous),
  business_last_closedate: ({ quote }) => dateOfIndex(quote.security, quote.moment.dayIndex - 1),
  px_change: standing((quote, reading) =>
    price(quote, change(reading) * changeUnitOf(quote.security)),
  ),
  px_change_rate: standing(({ security }, reading) => {
    const rate = percent(change(reading), changeBase(reading))
    // A chain shows it as it comes.
    return security.call === undefined ? rate : round(rate, 2)
  }),
  amplitude: traded((quote, reading) => percent(quote.high - quote.low, changeBase(reading))),
  avg_px: average,
  wavg_px: average,
  up_px: limit(1),
  down_px: limit(0),

  // Only an absent tally gives way to the quote's volume; a tally of 0 stands.
  business_amount: ({ quote }) => talliesOf(quote)?.[0] ?? quote.volume,
  business_balance: ({ quote }) => talliesOf(quote)?.[1] ?? moneyOf(quote.security, quote),
  current_amount: traded(({ security, moment, path, change, volume }) =>
    volume ? volumeOfBeat(security, moment.dayIndex, path, change) : 0,
  ),
  // Indices do not trade: nobody counts the deals of their members.
  business_count: ({ quote: { security, volume } }) =>
    isIndex(security) ? NO_VALUE : Math.round(volume / security.kind.lot / 6),
  business_amount_am: ({ quote }) => quote.lateVolume,
  // The whole late volume is valued at the present price, not at the prices it was dealt at, so
  // the figure moves with the price.
  business_balance_am: ({ quote }) => Math.round(quote.lateVolume * shownPrice(quote)),
  // The rest of the volume, so that this and business_amount_out always add up to it.
  business_amount_in: ({ quote }) => quote.volume - boughtVolume(quote),
  business_amount_out: ({ quote }) => boughtVolume(quote),
  vol_ratio: traded((quote, { source }) => {
    // Minute 0 counts as one. At minute 30 with 2000 expected a minute, a volume of 90000 gives
    // 90000 / 60000 = 1.5.
    const expected = source.market.facts(quote.security).minuteVolume * Math.max(1, quote.minute)
    return expected ? round(quote.volume / expected, 2) : NO_VALUE
  }),

  bid_grp: sideText('bids'),
  offer_grp: sideText('offers'),
  ...depth('bid_price', 'bids', 'price'),
  ...depth('offer_price', 'offers', 'price'),
  ...depth('bid_qty', 'bids', 'amount'),
  ...depth('offer_qty', 'offers', 'amount'),
  entrust_diff: (reading) => waiting(reading, 'bids') - waiting(reading, 'offers'),
  entrust_rate: (reading) => {
    // Bids of 300 and offers of 100 put 200 against 400. The factor of allWaiting is left out, as
    // it would cancel here.
    const [bids, offers] = [waiting(reading, 'bids'), waiting(reading, 'offers')]
    return percent(bids - offers, bids + offers)
  },
  total_bidqty: (reading) => allWaiting(reading, 'bids'),
  total_offerqty: (reading) => allWaiting(reading, 'offers'),
  total_bid_turnover: waitingWorth('bids', -0.02),
  total_offer_turnover: waitingWorth('offers', 0.02),

  min1_chgpct: changeInMinutes(1),
  min3_chgpct: changeInMinutes(3),
  min5_chgpct: changeInMinutes(5),
  turnover_1mins: turnoverInMinutes(1),
  turnover_3mins: turnoverInMinutes(3),
  turnover_5mins: turnoverInMinutes(5),
  px_change_rate_5days: changeSince(5),
  px_change_rate_10days: changeSince(10),
  px_change_rate_20days: changeSince(20),
  px_change_rate_60days: changeSince(60),
  year_pxchange_rate: traded((quote, { source }) => {
    const { lastYear } = source.market.facts(quote.security)
    return percent(quote.last - lastYear, lastYear)
  }),
  updown_days({ quote, source }) {
    const { streak } = source.market.facts(quote.security)
    // Until there is a price, the streak up to yesterday stands.
    if (!quote.hasPrice) return streak
    const today = Math.sign(quote.last - quote.previous)
    // Rising days count up and falling ones down: 3 becomes 4 after a rise, -1 after a fall and 0
    // if the price is unchanged, while -2 becomes -3 after another fall.
    return today === Math.sign(streak) ? streak + today : today
  },
  w52_high_px: yearExtreme('high', Math.max),
  w52_low_px: yearExtreme('low', Math.min),

  // In per cent.
  turnover_ratio({ quote, source }) {
    const float = floatOf(source, quote.security)
    // A volume of 5 million out of 200 million is 2.5.
    return float ? round((quote.volume / float) * 100, 4) : NO_VALUE
  },
  total_shares: ofShare((quote) => quote.security.shares),
  circulation_amount: ofShare((quote) => quote.security.floating),
  market_value: marketValue,
  circulation_value: worth('floatingWorth'),
  // What Stock Connect bought of it on the last day that is published.
  cross_nettradevalue: ofShare(({ security, moment, previous }) => {
    const share = deviation(security.seed, moment.dayIndex, 91) * 0.0006
    // A share of 0.0003 of 1000000 floating at a close of 2000 units, 100 to the unit, comes to
    // 6000.
    return Math.round((share * security.floating * previous) / unitOf(security))
  }),
  eps: ofShare((quote) =>
    round(companyOf(quote.security).earningsPerShare * earnedOf(quote).reported),
  ),
  eps_ttm: ofShare((quote) => round(companyOf(quote.security).earningsPerShare)),
  bps: ofShare((quote) => round(companyOf(quote.security).bookPerShare)),
  pe_rate: multipleOf('earningsPerShare'),
  ttm_pe_rate: multipleOf('earningsPerShare'),
  static_pe_rate: multipleOf('earningsPerShare', (quote) => earnedOf(quote).lastYear),
  dynamic_pe_rate: multipleOf('earningsPerShare', (quote) => earnedOf(quote).pace),
  dyn_pb_rate: multipleOf('bookPerShare'),

  amount: ofContract(interest),
  // Never pushed: only rankings need it.
  speculation_degree: ofContract((reading) => {
    const held = interest(reading)
    // A contract without open positions has no ratio.
    return held ? reading.quote.volume / held : NO_VALUE
  }),
  amount_delta: ofContract(
    (reading) =>
      interest(reading) - reading.source.market.facts(reading.quote.security).previousInterest,
  ),
  prev_settlement: ofContract((reading) => price(reading.quote, changeBase(reading))),
  settlement: ofContract(
    ({ quote, source }) => settlementOf(source, quote.security, quote.moment.dayIndex) ?? NO_VALUE,
  ),
  underlying: ({ quote }) => quote.security.underlying ?? '',
  history_iv: ({ quote: { security }, source }) =>
    security.call === undefined
      ? NO_VALUE
      : historicVolatility(source.market, security.underlying!),
  exercise_price: ({ quote: { security } }) =>
    security.call === undefined ? NO_VALUE : security.strike!,
  // Call is false for a put and undefined for what is no option, so it must be compared with
  // undefined before its truth counts.
  call_put: ({ quote }) =>
    quote.security.call === undefined ? '' : quote.security.call ? 'C' : 'P',
  expire_date: ({ quote }) => quote.security.expiry ?? NO_VALUE,
  end_trade_date: ({ quote }) => quote.security.expiry ?? NO_VALUE,
  exercise_date: ({ quote }) => quote.security.expiry ?? NO_VALUE,
  contract_unit: ({ quote: { security } }) => (isContract(security) ? security.kind.multiplier : 1),
  contract_code: ({ quote }) => quote.security.code,

  rise_count: ofOpenIndex(({ quote, source }) => source.sectors.breadthOf(quote.security).rising),
  fall_count: ofOpenIndex(({ quote, source }) => source.sectors.breadthOf(quote.security).falling),
  rise_grp({ quote: { security }, source }) {
    const leader = isIndex(security) && source.sectors.breadthOf(security).leader
    // Code, name and rise joined by commas, or empty text for what is no index or has no leader.
    return leader ? [leader.member.code, leader.member.name, round(leader.rise)].join() : ''
  },
  // Looks its twin up when it is read, because quoteFields does not exist yet while this object is
  // being built.
  index_rise_trend: (reading) => quoteFields.rise_count!(reading),
  index_fall_trend: (reading) => quoteFields.fall_count!(reading),
  flat_number: ofOpenIndex(({ quote, source }) => source.sectors.breadthOf(quote.security).flat),
  member_count: ofIndex((_, members) => members),
  rise_rate: ofOpenIndex(({ quote, source }, members) =>
    percent(source.sectors.breadthOf(quote.security).rising, members),
  ),

  last_px_ytm: bondYield('last'),
  open_px_ytm: bondYield('open'),
  high_px_ytm: bondYield('high', 'low'),
  low_px_ytm: bondYield('low', 'high'),
  wavg_ytm: traded((quote) => yieldAt(quote, meanOf(quote)) ?? NO_VALUE),
  preclose_px_ytm: (reading) => yieldOf(reading, 'previous'),
  // Falls back to yesterday's yield before the opening, where last_px_ytm has none.
  mature_rate: (reading) => yieldOf(reading, reading.quote.hasPrice ? 'last' : 'previous'),
  buy_ytm: bestYield('bids'),
  sell_ytm: bestYield('offers'),
  px_change_bp(reading) {
    const [now, before] = [bondYield('last')(reading), bondYield('previous')(reading)]
    // Yields are in per cent, so a rise from 2.31 to 2.35 is 4 basis points.
    return now === NO_VALUE ? now : round((Number(now) - Number(before)) * 100, 2)
  },
  business_data_grp: businessGroups,

  debt_to_equity_px: ({ quote }) =>
    isConvertible(quote.security) ? round(quote.security.strike!, 2) : NO_VALUE,
  debt_to_equity_value: (reading) => premiumOf(reading)?.worth ?? NO_VALUE,
  // A premium of 0 stands; only where premiumOf finds none is the fund's taken.
  premium_rate: (reading) => premiumOf(reading)?.rate ?? fundPremium(reading),
  iopv: ({ quote, source }) =>
    quote.security.type === 'EM.ETF' ? unitWorth(quote, netValueOf(source, quote)) : NO_VALUE,
  debt_fund_value: ({ quote, source }) => unitWorth(quote, lastNetValue(source, quote)),
  fund_discount_value: traded((quote, { source }) => {
    const worth = netValueOf(source, quote)
    // The net value is a shown price, so the last price must be converted before it is subtracted.
    return worth ? round(worth - price(quote, quote.last), 4) : NO_VALUE
  }),
}

/** Shenzhen counts it in hundredths. */
function unitWorth({ security }: Quote, worth: number | undefined): number {
  const unit = security.market === 'XSHE' ? 100 : 1
  // A worth of 1.2345 goes out as 123.45 for XSHE and unchanged elsewhere.
  return worth === undefined ? NO_VALUE : round(worth * unit, 4)
}

/**
 * May stand below quoteFields because premium_rate calls it only when it is read.
 */
const fundPremium = traded((quote, { source }) => {
  const worth = netValueOf(source, quote)
  return worth ? percent(price(quote, quote.last) - worth, worth) : NO_VALUE
})

/** A field nobody knows has no value. */
const unknown: Read = () => NO_VALUE

/** The minute of the models that a quote shows. */
const minuteOf = ({ security, moment, minute }: Quote) =>
  minuteAfter(beijingSpans(security, moment.dayIndex), minute)

function dealTimeOf(reading: Reading) {
  const { security, moment } = reading.quote
  // The last deal's time, or undefined on a day without deals.
  return (reading.ticks ??= beatsOf(reading.source.market, security, moment.dayIndex)).at(-1)?.time
}

/** A family's own field goes before the one that all quotes have. */
export function fieldReader(name: string): Read {
  const read = quoteFields[name] ?? unknown
  return (reading) => {
    const { quote } = reading
    // Looked up at each reading, since the same reader serves securities of different families.
    const own = quote.security.pricing?.().fields?.[name]
    // Before the opening no quote has a time of its own.
    const isEarly = name === 'data_timestamp' && !quote.hasPrice
    if (own === undefined || isEarly) return read(reading)
    // A constant of the family's needs neither minute nor price.
    if (typeof own !== 'function') return own
    reading.minute ??= minuteOf(quote)
    // The deal time is passed as a function, so the day's ticks are made only for a field that
    // asks.
    return own(reading.minute, shownPrice(quote), () => dealTimeOf(reading)) ?? NO_VALUE
  }
}
