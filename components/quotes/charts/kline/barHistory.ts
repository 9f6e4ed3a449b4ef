import { zuf } from '@/app_shell/zuf'
import type { ExrightsEntry } from '@/chart_engine'
import { isSameBar } from '@/chart_engine/data/buildPeriod'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { changeSymbolSuffix } from '@/dictionaries/identity/legacySuffix'
import {
  isExchangeBond,
  IsFund,
  IsGlobalForeignCurrency,
  IsInterbankBond,
} from '@/dictionaries/market/recordTests'
import type { KlineBar } from '@/dictionaries/series/bars'
import { barMinutes } from '@/dictionaries/time/periods'
import { AddDays, AddYearsClamped, TodayRangeNumber } from '@/dictionaries/time/ranges'
import type { TradeSection } from '@/dictionaries/time/sessions'
import { getBars, readBars } from '@/market_data/history/bars'
import type { KlineRequest } from '@/market_data/history/fetches'
import { sectionsOf } from '../../detail/security'
import { dateNights } from '../frame/nightDates'
import { enginePeriodOf, Period } from '../hub/periods'
import { fetchToolbarRangeKLineData, pageBefore, type RangeLoad } from '../range/rangeFetch'
import { stampOf } from './bars'
import { LiveBars } from './liveBars'
import { askDividends, askFundBars, fundPeriods } from './netValues'
import { ownPrices, type PriceSource } from './priceSource'

export const BACKWARD = 2

/** Which bars are meant. */
export interface BarSubject {
  security: StockCodeKey
  source: PriceSource
  period: number
  right: number
}

export interface BarHistory {
  bars: KlineBar[]
  /** The bars before a range, for its indicators. */
  lead?: KlineBar[]
  sections: readonly TradeSection[]
  exrights: ExrightsEntry[]
  /** The last bar is the newest that there is. */
  isCurrent: boolean
}

/** What is asked for: so many bars, or those of a range. */
type Page = Omit<KlineRequest, 'symbol' | 'period'> | RangeLoad

/** A fund is asked for years instead of bars: those that end with the date. */
function datesOf(period: number, page: Page) {
  if ('isOutdated' in page) return page
  const endDate = Number(page.date) || TodayRangeNumber()
  const [, years = 0] = fundPeriods[period] ?? []
  const startDate = Math.min(AddYearsClamped(endDate, -years), Number(page.start_date) || endDate)
  return { startDate, endDate }
}

async function askBars({ security, source, period, right }: BarSubject, page: Page) {
  if (IsFund(security)) return askFundBars(source.key, { period, right }, datesOf(period, page))
  const { key: symbol, businessType: business_type } = source
  const request = { symbol, period, mode: right, business_type }
  const [bars, sections] = await Promise.all([
    'isOutdated' in page
      ? fetchToolbarRangeKLineData(request, page).then((all) => readBars(all, symbol, security))
      : getBars(security, { ...request, ...page }),
    barMinutes[period] ? sectionsOf(security) : [],
  ])
  dateNights(bars, sections)
  return bars
}

/** The page before a bar. */
export async function askOlderBars(subject: BarSubject, oldest: KlineBar): Promise<KlineBar[]> {
  const { date, time, servedDate = date } = oldest
  // The longer periods of a fund have come whole.
  if (IsFund(subject.security))
    return subject.period === Period.Day ? askBars(subject, { date: AddDays(date, -1) }) : []
  const page = await askBars(
    subject,
    barMinutes[subject.period] ? pageBefore(servedDate, time) : { date },
  )
  return page.filter((bar) => stampOf(bar) < stampOf(oldest))
}

/** All pages before a bar. */
export async function askAllOlderBars(subject: BarSubject, oldest: KlineBar): Promise<KlineBar[]> {
  const page = await askOlderBars(subject, oldest)
  return page[0] ? [...(await askAllOlderBars(subject, page[0])), ...page] : []
}

/** So many bars let a long average begin, and others forget where they began. */
const LEAD = 250

/** The history of a range, and the bars before it. */
export async function askLedHistory(
  history: Promise<BarHistory>,
  subject: BarSubject,
  { startDate }: RangeLoad,
): Promise<BarHistory> {
  const { period } = subject
  const before = barMinutes[period] ? pageBefore(startDate, 0) : { date: AddDays(startDate, -1) }
  const [own, earlier] = await Promise.all([history, askBars(subject, { count: LEAD, ...before })])
  // A week or a longer period may have begun before the range.
  const [first] = own.bars
  const lead = earlier.filter(
    ({ date }) =>
      first && date <= first.date && !isSameBar(enginePeriodOf(period), date, first.date),
  )
  return { ...own, lead: lead.slice(-LEAD) }
}

/** A history that has a bar: more new ones than were asked for may have taken its place meanwhile. */
export async function reachBack(
  history: Promise<BarHistory>,
  subject: BarSubject,
  bar?: KlineBar,
): Promise<BarHistory> {
  const { bars, ...rest } = await history
  let [first] = bars
  while (bar && first && stampOf(first) > stampOf(bar)) {
    const older = await askOlderBars(subject, first)
    bars.unshift(...older)
    ;[first] = older
  }
  return { bars, ...rest }
}

const withoutExrights = [IsGlobalForeignCurrency, IsInterbankBond, isExchangeBond]

export async function askExrights({ security, source }: BarSubject): Promise<ExrightsEntry[]> {
  if (withoutExrights.some((test) => test(security))) return []
  if (IsFund(security)) return askDividends(source.key)
  const { data } = await zuf.api.fin.quote.getExrights({ en_prod_code: source.key })
  return data.exrights[changeSymbolSuffix(source.key)] ?? []
}

/** Whether live prices are adjusted by the ex-rights; otherwise these only mark bars, and may come later. */
export const needsExrights = ({ security, right }: BarSubject) =>
  right === BACKWARD && !IsFund(security)

export async function askHistory(subject: BarSubject, page: Page): Promise<BarHistory> {
  const { security } = subject
  const [bars, sections, exrights] = await Promise.all([
    askBars(subject, page),
    IsFund(security) ? [] : sectionsOf(security),
    needsExrights(subject) ? askExrights(subject) : [],
  ])
  return { bars, sections, exrights, isCurrent: !('isCurrent' in page) || page.isCurrent }
}

/** What a history meets: the first quote behind it, and what an earlier load has grown to. */
interface Meeting {
  decimals: number
  first: SnapshotRecord
  former?: LiveBars
}

/** What lets a history grow, in its own adjustment. */
export function liveBarsOf(
  { security, source, period, right }: BarSubject,
  { bars, sections, exrights, isCurrent }: BarHistory,
  { decimals, first, former }: Meeting,
): LiveBars {
  const [factor, addend = 0] = (exrights.at(-1) ?? []).slice(7, 9).map(Number)
  const adjust = (price: number) =>
    right === BACKWARD && factor ? Number((price * factor + addend).toFixed(decimals)) : price
  const today = TodayRangeNumber()
  const live = new LiveBars({ security, period, sections, adjust, today }, bars)
  if (isCurrent) live.meet(ownPrices(first, security, source), former)
  return live
}
