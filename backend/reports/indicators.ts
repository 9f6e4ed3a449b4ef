import { NO_VALUE } from '@/contract/security'
import { calendarOf, dateOfDay, dayOfDate } from '../market/calendar'
import { regionOf, unitOf } from '../market/closes'
import { untilExercise, yearsLeft, type Bond } from '../market/models/bonds'
import { fraction } from '../market/random'
import type { Security } from '../market/security'
import { companyOf } from '../market/shares'
import { industries } from '../market/universe/sectors'
import { fieldReader } from '../quote/fields'
import { round } from '../quote/numbers'
import { ownKey, readingOf, type QuoteSource } from '../quote/source'

export interface Subject {
  source: QuoteSource
  security: Security
}

type Value = number | string | null
type Indicator = (subject: Subject) => Value

/** "2026-12-25" */
export const dashed = (date: number) => String(date).replace(/(\d{4})(\d\d)(\d\d)/, '$1-$2-$3')

const today = ({ source, security }: Subject) => source.market.moment(security).dayIndex

/** The net value of a fund, or the last close of anything else, some days ago. */
export function closeBefore(subject: Subject, days: number): number {
  const { source, security } = subject
  return source.market.closes.closeOf(security, today(subject) - 1 - days) / unitOf(security)
}

const returnOver =
  (days: number): Indicator =>
  (subject) =>
    round((closeBefore(subject, 0) / closeBefore(subject, days) - 1) * 100, 2)

const ofCompany =
  (read: (security: Security) => number): Indicator =>
  ({ security }) =>
    security.shares ? round(read(security), 2) : null

/** A figure that each security has for itself, between two bounds. */
const between =
  (salt: number, low: number, high: number): Indicator =>
  ({ security }) =>
    round(low + fraction(security.seed, salt) * (high - low), 2)

const oneOf =
  (salt: number, ...choices: string[]): Indicator =>
  ({ security }) =>
    choices[Math.floor(fraction(security.seed, salt) * choices.length)]!

const dateAfter =
  (salt: number, from: number, years: number): Indicator =>
  ({ security }) => {
    const year = from + Math.floor(fraction(security.seed, salt) * years)
    const month = 1 + Math.floor(fraction(security.seed, salt, 1) * 12)
    return dashed(year * 10_000 + month * 100 + 15)
  }

/** The same figure as the quote's, so that a panel and a board agree. */
const ofQuote =
  (field: string): Indicator =>
  ({ source, security }) => {
    const value = fieldReader(field)(readingOf(source, ownKey(security)))
    return value === NO_VALUE ? null : Number(value)
  }

const ofBond =
  (read: (bond: Bond, today: number) => Value | undefined): Indicator =>
  ({ source, security }) =>
    (security.bond && read(security.bond(), dayOfDate(source.market.moment(security).date))) ?? null

const floatingIndices: Partial<Record<Bond['couponType'], string>> = {
  SHIBOR: 'SHIBOR3M',
  DEPO: '一年定存利率',
  OTHER: 'LPR1Y',
}

function nextExercise(bond: Bond, today: number) {
  const ended = untilExercise(bond, today)
  return ended && dashed(dateOfDay(ended.matures))
}

const price: Indicator = (subject) => closeBefore(subject, 0)

/** By the vendor's numbers. */
const indicators: Record<string, Indicator> = {
  36825: ofQuote('pe_rate'),
  36829: ofQuote('dyn_pb_rate'),
  21337: ofCompany((one) => (one.base / companyOf(one).earningsPerShare) * 0.92),
  1423: ({ security }) => industries[security.industry] ?? null,
  22001: ofCompany((one) => one.floating * one.base * 0.025),
  21999: ofCompany((one) => one.floating * one.base * 0.0003),
  19330: ofCompany((one) => one.base * (0.4 + fraction(one.seed, 131))),
  21705: between(132, 0, 5.5),
  9417: between(133, -6, 24),
  22833: between(134, 12, 78),
  12848: ofCompany((one) => companyOf(one).revenue),
  10709: ofCompany((one) => companyOf(one).profit * 1.18),
  10703: ofCompany((one) => companyOf(one).profit),
  22636: between(135, -3, 14),
  52964: ofCompany((one) => companyOf(one).revenue * 0.28),
  22616: ofCompany((one) => (companyOf(one).profit / companyOf(one).revenue) * 100),
  53020: between(136, -18, 42),
  53030: between(137, -30, 55),
  28677: between(138, -35, 60),
  22801: between(139, -35, 60),
  21589: oneOf(140, '买入', '增持', '中性'),
  21595: ({ security }) => Math.floor(fraction(security.seed, 141) * 30),
  39554: ({ security }) => security.strike ?? null,
  39548: ({ security }) => (security.expiry ? dashed(security.expiry) : null),
  35890: ({ security }) => (security.expiry ? dashed(security.expiry) : null),
  35908: ({ security }) => security.kind.multiplier,
  35910: ({ security }) => `${security.kind.multiplier}吨/手`,
  35886: ({ security }) => (security.expiry ? Math.floor(security.expiry / 100) : null),
  55336: between(142, 7, 15),
  39531: ({ source, security }) => {
    if (!security.expiry) return null
    const now = Math.floor(source.market.clock.now() / 86_400_000)
    const { days, indexAt } = calendarOf(regionOf(security))
    const end = Date.UTC(
      Math.floor(security.expiry / 10_000),
      (Math.floor(security.expiry / 100) % 100) - 1,
      security.expiry % 100,
    )
    return days[indexAt(end / 86_400_000)]! - now
  },
  57668: ofBond((bond, today) => round(yearsLeft(bond, today), 2)),
  33031: ofBond(({ issuer }) => issuer),
  33399: ofBond(({ couponType }) => floatingIndices[couponType]),
  32987: ofBond(({ matures }) => dashed(dateOfDay(matures))),
  55674: ofBond(({ issuerRating }) => issuerRating),
  55678: ofBond(({ rating }) => rating),
  32991: ofBond(({ years }) => String(round(years, 2))),
  33011: ofBond(({ coupon }) => coupon),
  32995: ofBond(({ coupon }) => coupon),
  32985: ofBond(({ size }) => size),
  33135: ofBond(nextExercise),
  55932: between(153, 40, 100),
  30965: oneOf(154, '华夏基金', '易方达基金', '南方基金', '嘉实基金'),
  31547: price,
  32095: (subject) => round(closeBefore(subject, 0) * 1.24),
  52968: (subject) => {
    const { days } = calendarOf(regionOf(subject.security))
    return dashed(dateOfDay(days[today(subject) - 1]!))
  },
  30947: dateAfter(155, 2008, 14),
  30951: () => null,
  31484: between(156, 20_000, 900_000),
  31486: between(157, 10_000, 600_000),
  56782: oneOf(158, '周雨桐', '陆景行', '程知远', '沈书瑶'),
  56792: between(159, 1, 180),
  31513: returnOver(5),
  31517: returnOver(21),
  31519: returnOver(62),
  31499: returnOver(122),
  31521: returnOver(240),
  31523: returnOver(243),
  31501: returnOver(486),
  31503: returnOver(729),
  31505: returnOver(1215),
  31509: returnOver(2000),
  38702: between(160, -2, 14),
  38690: between(161, -48, -8),
  31557: price,
  31559: between(162, 1.2, 2.1),
  30829: ({ security }) => security.name,
  61938: price,
  61940: (subject) => round(closeBefore(subject, 0) - closeBefore(subject, 1)),
  61942: returnOver(1),
}

export const indicatorValue = (id: string, subject: Subject): Value =>
  indicators[id]?.(subject) ?? null
