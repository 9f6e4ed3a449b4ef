/*
 * Answers the fund ranking query with a row of returns for each fund of the plate asked for. Rows
 * are kept by fund with the day of their net value, so a row is worked out again once a newer
 * value is published. prepareRanking fills that store with pauses between funds; the query then
 * reads it in one go, and itself works out whatever is still absent.
 */
import { setImmediate as pause } from 'node:timers/promises'
import { text, type Params } from '../../http/call'
import { unitOf } from '../../market/history/closes'
import { isIndex, type Security } from '../../market/security'
import { dateOfDay, dayOfDate } from '../../market/time/calendar'
import { calendarFor, regionOf } from '../../market/time/rules'
import { round } from '../../quote/numbers'
import type { QuoteSource } from '../../quote/source'
import type { Queries } from '../queries/query'
import { foundingOf } from './houses'
import { firstDayOf, monthsBefore, returnOver, valueDay, yearlyReturn } from './returns'

const RANKING = 'FT.Fundamentals.Fund.NetWorthData'
const ALL = '1202'
const plates = { index: '1202007', mixed: '1202008', bond: '1202009', money: '1202010' }
const [ABROAD, OTHER] = ['1202011', '1202012']

/**
 * What a fund tracks outweighs its style: an index of China gives the index plate, another index
 * ABROAD, and a tracked security that is no index OTHER. The style decides when nothing is tracked
 * or the tracked security is not found.
 */
function plateOf({ market }: QuoteSource, { fund }: Security) {
  const held = fund!.tracks && market.universe.find(fund!.tracks)
  if (!held) return plates[fund!.style]
  if (!isIndex(held)) return OTHER
  return regionOf(held) === 'china' ? plates.index : ABROAD
}

function rowOf(source: QuoteSource, fund: Security) {
  const { days, indexAt } = calendarFor(fund)
  const today = valueDay(source, fund)
  const founded = firstDayOf(fund)
  /** A fund has no return of a time before it was there. */
  const since = (day: number) =>
    day < founded ? null : round(returnOver(source, fund, [day, today]), 2)
  const ofMonths = (months: number) => since(monthsBefore(today, months))
  // Dates are numbers such as 20261225: divided by 10,000 that is 2026, less one 2025, so this
  // year's return starts from the close of 20251231.
  const lastYear = Math.floor(dateOfDay(today) / 10_000) - 1
  const yearly = yearlyReturn(source, fund)
  return {
    secucode: fund.code,
    gilcode: fund.gilCode,
    name: fund.name,
    networth: source.market.closes.closeOf(fund, indexAt(today)) / unitOf(fund),
    ratio: since(days[indexAt(today) - 1]!),
    lastoneweek: since(today - 7),
    lastonemonth: ofMonths(1),
    lastthreemonth: ofMonths(3),
    lastsixmonth: ofMonths(6),
    sincethisyear: since(dayOfDate(lastYear * 10_000 + 1231)),
    lastoneyear: ofMonths(12),
    lastthreeyear: ofMonths(36),
    lastfiveyear: ofMonths(60),
    sinceinception: since(founded),
    annualizedreturn: yearly === undefined ? null : round(yearly, 2),
  }
}

/** Net values come once a day, and a ranking is asked for page by page. */
const known = new WeakMap<Security, { day: number; row: object }>()

/**
 * A fund without a stored row has no day to compare and counts as not known.
 */
const isKnown = (source: QuoteSource, fund: Security) =>
  known.get(fund)?.day === valueDay(source, fund)

function currentRow(source: QuoteSource, fund: Security) {
  if (!isKnown(source, fund))
    known.set(fund, { day: valueDay(source, fund), row: rowOf(source, fund) })
  return known.get(fund)!.row
}

function fundsAskedFor(source: QuoteSource, query: Params) {
  const plate = text(query, 'PlateCode')
  return source.market.universe
    .ofMarket('QPLRVT')
    .filter((fund) => dayOfDate(foundingOf(fund)) <= valueDay(source, fund))
    .filter((fund) => plate === ALL || plateOf(source, fund) === plate)
}

/** The first ranking of a day takes about a second: it is worked out fund by fund, with quotes served between them. */
export async function prepareRanking(source: QuoteSource, query: Params) {
  if (text(query, 'ApiName') !== RANKING) return
  for (const fund of fundsAskedFor(source, query)) {
    if (isKnown(source, fund)) continue
    // Only a fund that needs work pauses, so a second call on the same day runs straight through.
    await pause()
    currentRow(source, fund)
  }
}

export const fundRankingQueries: Queries = {
  [RANKING]: (source, query) =>
    fundsAskedFor(source, query).map((fund) => currentRow(source, fund)),
}
