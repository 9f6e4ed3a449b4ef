import { NO_VALUE } from '@/contract/security'
import { shownPrice } from '../../market'
import { unitOf } from '../../market/history/closes'
import { reportsAt } from '../../market/history/reporting'
import type { Quote } from '../../market/quote'
import { deviation } from '../../market/random'
import { isContract, isIndex, type Security } from '../../market/security'
import { companyOf, figuresOfPoint, reportedOf, sumsOfMembers } from '../../market/shares'
import { round } from '../numbers'
import { worthOf } from '../worth'
import { interest } from './contracts'
import type { Fields, Read, Reading } from './reading'

/** A value that only shares have. */
const ofShare =
  (read: (quote: Quote, issued: Security) => number): Read =>
  ({ quote, source }) =>
    quote.security.shares ? read(quote, source.market.issued(quote.security)) : NO_VALUE

const worth =
  (which: 'worth' | 'floatingWorth'): Read =>
  ({ quote, source }) =>
    Math.round(worthOf(source, quote)[which]) || NO_VALUE

/** What all shares, or the open positions of a contract, are worth. */
function marketValue(reading: Reading) {
  const { quote } = reading
  if (!isContract(quote.security)) return worth('worth')(reading)
  return Math.round(interest(reading) * shownPrice(quote) * quote.security.kind.multiplier)
}

const earnedOf = ({ security, moment }: Quote) => reportedOf(security, moment.date)

type Figure = 'earningsPerShare' | 'bookPerShare'

/** What an index's members cost together as a multiple of what they earn or own. Funds and bonds have neither. */
function multipleOfIndex({ quote, source }: Reading, figure: Figure): number {
  const { security } = quote
  if (!security.kind.volume || security.pricing) return NO_VALUE
  const members = source.sectors.membersOf(security)
  if (!members.length) return round(shownPrice(quote) / figuresOfPoint(security)[figure], 2)
  const { lastYear } = reportsAt(quote.moment.date)
  const sum = sumsOfMembers(security, members, lastYear)[figure]
  return sum ? round(worthOf(source, quote).worth / sum, 2) : NO_VALUE
}

/** The price as a multiple of earnings or book value, which shares and their indices have. */
const multipleOf =
  (figure: Figure, scaleOf = (_: Quote) => 1): Read =>
  (reading) => {
    const { quote, source } = reading
    const { security } = quote
    if (isIndex(security)) return multipleOfIndex(reading, figure)
    if (!security.shares) return NO_VALUE
    return round(
      shownPrice(quote) / companyOf(source.market.issued(security))[figure] / scaleOf(quote),
      2,
    )
  }

/** What a company or a whole market is worth, and its price as a multiple of that. */
export const valuationFields: Fields = {
  total_shares: ofShare((_, { shares }) => shares),
  circulation_amount: ofShare((_, { floating }) => floating),
  market_value: marketValue,
  circulation_value: worth('floatingWorth'),
  // What Stock Connect bought of the share on the last day that is published.
  cross_nettradevalue: ofShare(({ security, moment, previous }, { floating }) => {
    const share = deviation(security.seed, moment.dayIndex, 91) * 0.0006
    return Math.round((share * floating * previous) / unitOf(security))
  }),
  eps: ofShare((quote, issued) =>
    round(companyOf(issued).earningsPerShare * earnedOf(quote).reported),
  ),
  eps_ttm: ofShare((quote, issued) =>
    round(companyOf(issued).earningsPerShare * earnedOf(quote).twelveMonths),
  ),
  bps: ofShare((_, issued) => round(companyOf(issued).bookPerShare)),
  /** Panels call it dynamic for the shares of Beijing and the third board, whose lists have that column, too. */
  pe_rate: multipleOf('earningsPerShare', (quote) =>
    quote.security.market === 'NEEQ' ? earnedOf(quote).pace : earnedOf(quote).twelveMonths,
  ),
  ttm_pe_rate: multipleOf('earningsPerShare', (quote) => earnedOf(quote).twelveMonths),
  static_pe_rate: multipleOf('earningsPerShare', (quote) => earnedOf(quote).lastYear),
  dynamic_pe_rate: multipleOf('earningsPerShare', (quote) => earnedOf(quote).pace),
  dyn_pb_rate: multipleOf('bookPerShare'),
}
