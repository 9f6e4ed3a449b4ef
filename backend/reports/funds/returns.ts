import { unitOf } from '../../market/history/closes'
import type { ExRight } from '../../market/history/exRights'
import { DAY } from '../../market/models/walk'
import type { Mandate, Security } from '../../market/security'
import { dateOfDay, dayOfDate } from '../../market/time/calendar'
import { calendarFor } from '../../market/time/rules'
import { round } from '../../quote/numbers'
import type { QuoteSource } from '../../quote/source'
import { foundingOf } from './houses'

/** Days are counted from 1970; both ends are closes. */
export type Span = [from: number, to: number]

/** The last day whose net value is published. */
export const valueDay = ({ market }: QuoteSource, fund: Security) =>
  calendarFor(fund).days[market.moment(fund).dayIndex - 1]!

export const monthsBefore = (day: number, months: number) => {
  const date = dateOfDay(day)
  const month = Math.floor(date / 10_000) * 12 + (Math.floor(date / 100) % 100) - 1 - months
  return dayOfDate(Math.floor(month / 12) * 10_000 + ((month % 12) + 1) * 100 + (date % 100))
}

/** The mean yearly income of a money-market fund in per cent; of a long span from samples. */
function meanIncome({ fund }: Security, [from, to]: Span) {
  const count = Math.min(to - from, 24)
  let sum = 0
  for (let i = 0; i < count; i++)
    sum += fund!.income!(Math.round(to - (i * (to - from)) / count) * DAY)
  return sum / count
}

/** What a money-market fund publishes of a day: its yield of seven days, and the yuan that 10,000 shares earned. */
export const incomeOf = (fund: Security, day: number) => ({
  annualization: round(meanIncome(fund, [day - 7, day]), 3),
  profit: round((meanIncome(fund, [day - 1, day]) * 100) / 365),
})

/** What a fund has paid out until its last net value, the oldest first. */
export function dividendsOf({ market }: QuoteSource, fund: Security): ExRight[] {
  if (!fund.fund) return []
  const founded = calendarFor(fund).indexAt(dayOfDate(foundingOf(fund))) + 1
  const all = market.closes.exRightsUntil(fund, market.moment(fund).dayIndex - 1)
  return all.filter(({ dayIndex }) => dayIndex > founded)
}

/** Yuan a share, between the closes of two days of the calendar. */
export const paidBetween = (dividends: readonly ExRight[], from = 0, to = Infinity) =>
  dividends.reduce(
    (sum, { dayIndex, cash }) => sum + (dayIndex > from && dayIndex <= to ? cash : 0),
    0,
  )

/** In per cent, with the dividends. */
export function returnOver(source: QuoteSource, security: Security, [from, to]: Span) {
  if (security.fund?.income)
    return ((1 + meanIncome(security, [from, to]) / 100) ** ((to - from) / 365) - 1) * 100
  const { closeOf } = source.market.closes
  const { indexAt } = calendarFor(security)
  const [first, last] = [indexAt(from), indexAt(to)]
  const paid = paidBetween(dividendsOf(source, security), first, last) * unitOf(security)
  return ((closeOf(security, last) + paid) / closeOf(security, first) - 1) * 100
}

/** The day of its first net value. */
export function firstDayOf(fund: Security): number {
  const { days, indexAt } = calendarFor(fund)
  return days[indexAt(dayOfDate(foundingOf(fund)) - 1) + 1]!
}

/** The mean of a year since it began, in per cent. A few good weeks say nothing about a year. */
export function yearlyReturn(source: QuoteSource, fund: Security): number | undefined {
  const [from, to] = [firstDayOf(fund), valueDay(source, fund)]
  const years = (to - from) / 365
  if (years < 1) return undefined
  return ((1 + returnOver(source, fund, [from, to]) / 100) ** (1 / years) - 1) * 100
}

/** The open-end funds that one is compared with: those of its style, and for a sector's tracker those of its theme. */
export function peersOf({ market }: QuoteSource, security: Security) {
  const isOfSector = ({ tracks, theme }: Mandate) => !!tracks && !!theme
  const own = security.fund!
  return market.universe
    .ofMarket('QPLRVT')
    .filter(({ fund }) =>
      isOfSector(own) ? fund!.theme === own.theme : fund!.style === own.style && !isOfSector(fund!),
    )
}

/** A fund's figure and its rank as "12/200", among the peers that have one. */
export function ranked(
  peers: readonly Security[],
  fund: Security,
  figureOf: (fund: Security) => number | undefined,
): [figure: number | null, rank: string | null] {
  const own = figureOf(fund)
  if (own === undefined) return [null, null]
  const others = peers.flatMap((peer) => (peer === fund ? [] : (figureOf(peer) ?? [])))
  const better = others.filter((figure) => figure > own).length
  return [round(own, 2), `${better + 1}/${others.length + 1}`]
}
