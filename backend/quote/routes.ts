/*
 * Maps the paths of the quote service to the functions that answer them. Each answer takes a
 * source and the request's parameters and returns plain data, which is brought into its sent form
 * at the end. A request first gets its source, then passes the check of rights, then waits for any
 * preparation of its path, and only then is answered with the clock held. Some answers build their
 * whole reply themselves, while others are wrapped here under a name.
 */
import { answerAfter } from '../http/answerAfter'
import { list, text, type Params } from '../http/call'
import type { Route } from '../http/routes'
import { answerAsSent } from './asSent'
import { platesOf } from './blocks'
import { changeDiagram } from './extras/changes'
import { holdingCosts } from './extras/chips'
import { extendedHours } from './extras/extendedHours'
import { dailyFlows } from './extras/fundFlow'
import { optionPrice } from './extras/optionPrice'
import { optionChain, underlyings } from './extras/options'
import { pastSnapshots } from './extras/playback'
import { releasedCurve } from './extras/releases'
import { signalCatalogue, signalFormats, signalHistory } from './extras/signals'
import { similarPatterns } from './extras/similarBars'
import { premiumRates, twinCodes } from './extras/twins'
import { unmatchedOrders } from './extras/unmatchedOrders'
import { fieldsOfSet } from './fieldSets'
import { candles, exRightsTable, prepareCandles } from './history'
import { allMarkets, detailOf, holidaysOf, summaryOf } from './markets'
import { refusal } from './rights'
import { prepareBlockSort, prepareSort, sortBlock, sortSecurities } from './sort'
import { findAsked, ownKey, snapshotTable, type QuoteSource } from './source'
import { auctionTicks, pageOfTicks, ticks, ticksBetween } from './ticks'
import { fiveDays, trends } from './trends'

/**
 * An answer has to be synchronous: it runs inside clock.hold, and work left for later would no
 * longer see the held moment. What takes long belongs in the preparations.
 */
export type Answer = (source: QuoteSource, params: Params) => unknown

/**
 * Without a list of fields, the set for shares is used, whatever the type of the securities asked
 * for.
 */
const snapshot: Answer = (source, params) => {
  const fields = list(params, 'fields')
  const asked = findAsked(source, list(params, 'en_prod_code'))
  return snapshotTable(source, asked, fields.length ? fields : fieldsOfSet('share'))
}

/** Wraps a table under the name by which the terminal finds it. */
const under =
  (name: string, answer: Answer): Answer =>
  (source, params) => ({ data: { [name]: answer(source, params) } })

/** The plates of one security; the third column tells their market. */
const blockQuery: Answer = (source, params) => {
  // An unknown key is no error: it has no plates, so the reply has the field names and an empty
  // list under that key.
  const key = text(params, 'prod_code')
  const fields = ['prod_code', 'prod_name', 'hq_type_code', 'last_px', 'px_change_rate']
  const security = source.market.universe.find(key)
  const plates = security ? platesOf(source, security).map(ownKey) : []
  // The names are taken out first, so that Object.values yields the rows alone, as a list instead
  // of a table by key.
  const { fields: names, ...rows } = snapshotTable(source, plates, fields)
  return { data: { fields: names, [key]: Object.values(rows) } }
}

/**
 * Entries wrapped in under() return a bare table; the rest return their own envelope, so wrapping
 * one of those would nest its data twice. Trends share one function, told apart by the last flag,
 * and ticks share another, told apart by how they choose deals. A tick range is first offered to
 * releasedCurve, and ordinary ticks follow only when that gives null or undefined.
 */
const answers: Record<string, Answer> = {
  '/quote/v1/market/summary': summaryOf,
  '/quote/v1/market/detail': detailOf,
  '/quote/v1/market/holiday': holidaysOf,
  '/quote/v1/market/list': allMarkets,
  '/quote/v1/real': under('snapshot', snapshot),
  '/quote/v1/codes': (source, params) =>
    text(params, 'filter') ? twinCodes(source, params) : { data: snapshot(source, params) },
  '/quote/v1/snapshot_prepost': extendedHours,
  '/quote/v2/snapshot_prepost': extendedHours,
  '/quote/v1/sort': under('sort', sortSecurities),
  '/quote/v2/sort_cross_market': under('sort_cross_market', sortSecurities),
  '/quote/v1/block/sort': under('sort', sortBlock),
  '/quote/v2/block_sort_cross_market': under('block_sort_cross_market', sortBlock),
  '/quote/v1/block/query': blockQuery,
  '/quote/v1/kline': under('candle', candles),
  '/quote/v1/real_trend': under('trend', (source, params) => trends(source, params, true)),
  '/quote/v1/trend': under('trend', (source, params) => trends(source, params, false)),
  '/quote/v1/trend5day': under('trend', fiveDays),
  '/quote/v1/tick': under('tick', (source, params) => ticks(source, params, pageOfTicks)),
  '/quote/v1/tick_range': under(
    'tick',
    (source, params) => releasedCurve(source, params) ?? ticks(source, params, ticksBetween),
  ),
  '/quote/v1/tickauction': under('tickauction', (source, params) =>
    ticks(source, params, auctionTicks),
  ),
  '/quote/v1/exrights': under('exrights', exRightsTable),
  '/quote/v1/exrightsbydate': under('exrights', exRightsTable),
  '/quote/v1/order': under('order', unmatchedOrders),
  '/quote/v1/underlying_query': underlyings,
  '/quote/v1/options_quote': optionChain,
  '/quote_mbq/snapshot_tick': pastSnapshots,
  '/quote/v2/market_chg_diagram': changeDiagram,
  '/quote/v2/fundflow_day': dailyFlows,
  '/quote/v2/support_signal_list': signalCatalogue,
  '/quote/v2/signal_result_format_mapping': signalFormats,
  '/quote/v2/query_signal_by_offset': signalHistory,
  '/quote/v2/qplus_stock_chip': holdingCosts,
  '/quote/v2/qplus/similar_kline/similar_kline_list': similarPatterns,
  '/quote/qsp/qsp_ab_premium_query': premiumRates,
  '/quote/qsp/qsp_option_price': optionPrice,
  '/quote/qsp/qsp_index_snapshot': under('snapshot', snapshot),
  '/quote/v1/code': () => ({ data: {} }),
  '/quote/v1/wizard': () => ({ data: {} }),
  '/quote/v1/block/info': () => ({ data: {} }),
}

/** What may take long is worked out first, piece by piece. */
const preparations: Record<string, (source: QuoteSource, params: Params) => Promise<void>> = {
  '/quote/v1/kline': prepareCandles,
  '/quote/v1/sort': prepareSort,
  '/quote/v2/sort_cross_market': prepareSort,
  '/quote/v1/block/sort': prepareBlockSort,
  '/quote/v2/block_sort_cross_market': prepareBlockSort,
}

/** Every answer sees the market at one moment. */
export const quoteRoutes = (
  present: QuoteSource,
  late: QuoteSource,
  others: Record<string, Answer>,
): Route[] =>
  Object.entries({ ...answers, ...others }).map(([path, answer]) => ({
    path,
    // Entries of others replace built-in answers of the same path, but a preparation is found by
    // path alone and still runs before the replacement.
    answer({ params, isLate }) {
      const source = isLate ? late : present
      // Comes before the preparation, so a refused request costs no long work.
      if (source.rights.refusesRequest(params)) return refusal
      // Kept as a function so that the clock is held only once the preparation is over. Held
      // earlier, the moment would be that of the request's arrival, not of the answer.
      const reply = () => answerAsSent(source.market.clock.hold(() => answer(source, params)))
      // Paths without a preparation yield undefined here and are answered at once, without a
      // promise.
      const preparation = preparations[path]?.(source, params)
      return preparation ? answerAfter(preparation, reply) : reply()
    },
  }))
