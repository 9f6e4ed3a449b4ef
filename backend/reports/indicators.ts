/*
 * Turns numbered indicators into values for one security. Small builders such as ofQuote, ofBond
 * and ofFund each wrap a reader with its lookup, its rounding and its null for securities that
 * lack the data; groups wrapped by only also answer null outside their kind. All of them are
 * spread into one table that indicatorValue reads, so an id has to be unique across the groups, or
 * the later entry replaces the earlier. Nothing is stored here: each call reads the source's
 * current moment.
 */
import { NO_VALUE } from '@/contract/security'
import { bondClassNames } from '@/dictionaries/market/bondClasses'
import { shownPrice } from '../market'
import { unitOf } from '../market/history/closes'
import { yearLength } from '../market/history/exRights'
import { reportsAt } from '../market/history/reporting'
import { listingIndex } from '../market/history/tradedDays'
import { untilExercise, yearsLeft, type Bond, type Valuer } from '../market/models/bonds'
import { listingOf } from '../market/models/futures'
import { lastDayOfFuture } from '../market/models/lastDays'
import { fraction } from '../market/random'
import {
  AssetClass,
  assetClassOf,
  isContract,
  isConvertible,
  isFuture,
  type Security,
} from '../market/security'
import { accountsOf, companyOf, growthIn } from '../market/shares'
import { dateOfDay, dayOfDate } from '../market/time/calendar'
import { calendarFor, dateOfIndex } from '../market/time/rules'
import { industries } from '../market/universe/sectors'
import { valuationOf } from '../market/valuations'
import { fieldReader } from '../quote/fields'
import { netValueAt } from '../quote/netValue'
import { round } from '../quote/numbers'
import { ownKey, readingOf, type QuoteSource } from '../quote/source'
import { unconvertedPart, unitsOnExchange } from '../quote/worth'
import { foundingOf, managerOf, scaleOf } from './funds/houses'
import {
  dividendsOf,
  firstDayOf,
  incomeOf,
  monthsBefore,
  paidBetween,
  returnOver,
  valueDay,
  yearlyReturn,
} from './funds/returns'
import { lotOf } from './lots'

/**
 * All that an indicator may depend on; made-up figures draw on the security's seed, so that they
 * repeat.
 */
export interface Subject {
  source: QuoteSource
  security: Security
}

type Value = number | string | null
type Indicator = (subject: Subject) => Value

/** "2026-12-25" */
export const dashed = (date: number) => String(date).replace(/(\d{4})(\d\d)(\d\d)/, '$1-$2-$3')

/**
 * An index into the security's calendar, not a day counted from 1970; the last finished day is
 * this less one. The parameter of the same name in the bond readers is a day count, so the two
 * must not be mixed.
 */
const today = ({ source, security }: Subject) => source.market.moment(security).dayIndex

/** A main contract delivers with the month that it stands for. */
function deliveryDate({ source, security }: Subject) {
  // An expiry of the contract's own comes first; the code is read only without one.
  if (security.expiry) return dashed(security.expiry)
  if (!isFuture(security) || !security.code.endsWith('888')) return null
  // Takes off 888 or 9888, so that RB888 and RB9888 both leave RB.
  const letters = security.code.replace(/9?888$/, '')
  const { month } = listingOf(letters, dayOfDate(source.market.moment(security).date)).main
  return dashed(dateOfDay(lastDayOfFuture(letters, month)))
}

/** The net value of a fund, or the last close of anything else, some days ago. */
export function worthBefore(subject: Subject, days: number): number {
  const { source, security } = subject
  // Zero days ago means the last finished day, not the running one.
  const dayIndex = today(subject) - 1 - days
  const worth = netValueAt(source, security, dayIndex)
  return worth === undefined
    ? source.market.closes.closeOf(security, dayIndex) / unitOf(security)
    : round(worth)
}

/** The last day's change; what a fund paid out on it is no loss. */
function dailyChange(subject: Subject): number {
  // The lower bound is left out of the sum and dividends end with the last finished day, so just
  // that day's payout counts. A fund going from 1.50 to 1.42 after paying 0.10 has changed by
  // +0.02.
  const paid = paidBetween(dividendsOf(subject.source, subject.security), today(subject) - 2)
  return worthBefore(subject, 0) + paid - worthBefore(subject, 1)
}

/**
 * Measured against the day before: a change of 0.02 on 1.50 gives 1.33 per cent.
 */
const dailyReturn: Indicator = (subject) =>
  round((dailyChange(subject) / worthBefore(subject, 1)) * 100, 2)

/** From the day that a function finds for the last one, if the fund was there. */
const returnSince =
  (start: (day: number, security: Security) => number): Indicator =>
  ({ source, security }) => {
    const day = valueDay(source, security)
    const from = start(day, security)
    // A start before the first net value gives null rather than a return over a shorter time.
    return from < firstDayOf(security) ? null : round(returnOver(source, security, [from, day]), 2)
  }

const returnOfMonths = (months: number) => returnSince((day) => monthsBefore(day, months))

const ofCompany =
  (read: (security: Security) => number): Indicator =>
  ({ security }) =>
    round(read(security), 2)

/** A figure of the company's newest report. */
const reported =
  (read: (accounts: ReturnType<typeof accountsOf>, company: Security) => number): Indicator =>
  ({ source, security }) =>
    round(read(accountsOf(security, source.market.moment(security).date), security), 2)

/** How much more a company has sold or earned in the reported part of this year than a year before, in per cent. */
const grown =
  (figure: keyof ReturnType<typeof growthIn>, beside = (_: Security) => 0): Indicator =>
  ({ source, security }) => {
    // The year comes from the newest report at the security's date, not from the calendar year.
    const { year } = reportsAt(source.market.moment(security).date)
    return round(growthIn(year, security)[figure] + beside(security), 2)
  }

/** A figure that each security has for itself, between two bounds. */
const between =
  (salt: number, low: number, high: number): Indicator =>
  ({ security }) =>
    round(low + fraction(security.seed, salt) * (high - low), 2)

/**
 * The fraction is cut into equal parts, one for each choice: with three choices, 0.5 picks the
 * second. Adding or reordering choices changes what securities already show.
 */
const oneOf =
  (salt: number, ...choices: string[]): Indicator =>
  ({ security }) =>
    choices[Math.floor(fraction(security.seed, salt) * choices.length)]!

/** The same figure as the quote's, so that a panel and a board agree. */
export const ofQuote =
  (field: string): Indicator =>
  ({ source, security }) => {
    // The mark for a missing value has to be caught before Number is applied to it.
    const value = fieldReader(field)(readingOf(source, ownKey(security)))
    return value === NO_VALUE ? null : Number(value)
  }

/**
 * Readers get the day counted from 1970. A missing bond and an undefined answer both become null,
 * while a 0, such as a zero coupon, is kept.
 */
const ofBond =
  (read: (bond: Bond, today: number) => Value | undefined): Indicator =>
  ({ source, security }) =>
    (security.bond && read(security.bond(), dayOfDate(source.market.moment(security).date))) ?? null

/** What a valuer said at the last close. */
const valued =
  (valuer: Valuer, figure: 'yield' | 'netPrice'): Indicator =>
  ({ source: { market }, security }) => {
    // A valuer may have no valuation of a security, which gives null.
    const valuation = valuationOf(market, security, valuer)
    return valuation ? round(valuation[figure]) : null
  }

/**
 * Coupon types not listed here give undefined, which ofBond turns into null.
 */
const floatingIndices: Partial<Record<Bond['couponType'], string>> = {
  SHIBOR: 'SHIBOR3M',
  DEPO: '一年定存利率',
  OTHER: 'LPR1Y',
}

/**
 * Without an exercise ahead the empty result passes through and ends as null.
 */
function nextExercise(bond: Bond, today: number) {
  const ended = untilExercise(bond, today)
  return ended && dashed(dateOfDay(ended.matures))
}

const price: Indicator = (subject) => worthBefore(subject, 0)

/**
 * The day handed to a reader is that of the last published net value, so its figures do not run
 * ahead of it.
 */
const ofFund =
  (read: (fund: Security, day: number) => Value): Indicator =>
  ({ source, security }) =>
    security.fund ? read(security, valueDay(source, security)) : null

/**
 * Only funds with an income function have these figures; others get null.
 */
const ofIncome = (name: keyof ReturnType<typeof incomeOf>) =>
  ofFund((fund, day) => (fund.fund!.income ? incomeOf(fund, day)[name] : null))

/**
 * Scale over net value gives units, shown in ten thousands: 500,000,000 at 1.25 gives 40,000.
 */
const unitsOfFund: Indicator = (subject) =>
  subject.security.fund
    ? round(scaleOf(subject.source, subject.security) / worthBefore(subject, 0) / 10_000, 2)
    : null

/**
 * The start equals the first day, so the check in returnSince cannot reject it.
 */
const returnEver = returnSince((_, fund) => firstDayOf(fund))

/** Funds of bonds and of money hardly fall. */
const depthOfFalls = { mixed: 1, index: 1, bond: 0.08, money: 0 }

/** The deepest fall of a fund is at least what it has lost since it began. */
const deepestFall: Indicator = (subject) => {
  const { fund, seed } = subject.security
  // With a fraction of 0.5 the fall is 28 for a mixed fund, 2.24 for one of bonds and 0 for one of
  // money.
  const fall = (8 + fraction(seed, 161) * 40) * depthOfFalls[fund?.style ?? 'mixed']
  // The lower of the two wins: a fall of 2.24 beside a return of -5 shows -5. Subtracting from 0
  // keeps a money fund from showing a negative zero.
  return round(Math.min(0 - fall, Number(returnEver(subject))), 2)
}

/**
 * Earnings of 0.6 on a book value of 5 a share make 12 per cent.
 */
const returnOnEquity = (one: Security) =>
  (companyOf(one).earningsPerShare / companyOf(one).bookPerShare) * 100

/** What a share has paid within a year, beside its price. */
const dividendYield: Indicator = ({ source: { market }, security }) => {
  const { dayIndex } = market.moment(security)
  // Without rights in the span the sum is 0, so the yield is 0 and not null.
  const rights = market.closes.rightsBetween(security, dayIndex - yearLength, dayIndex + 1)
  const paid = paidBetween(rights ?? [])
  return round((paid / shownPrice(market.quote(security))) * 100, 2)
}

const issuePrice: Indicator = ({ source: { market }, security }) =>
  market.closes.previousClose(security, listingIndex(security)) / unitOf(security)

/**
 * Seed and salt fix the ratio, so 22833 and the return in 22636, which takes the part not owed,
 * rest on the same number. At a fraction of 0.5 a bank gets 91.5 and others 45.
 */
const debtRatio = ({ seed, industry }: Security) =>
  industries[industry] === '银行' ? 90 + fraction(seed, 134) * 3 : 12 + fraction(seed, 134) * 66

/** What means nothing of other securities: a board may show a share above a future. */
const only = (fits: (security: Security) => boolean, own: Record<string, Indicator>) =>
  Object.fromEntries(
    Object.entries(own).map(([id, read]): [string, Indicator] => [
      id,
      (subject) => (fits(subject.security) ? read(subject) : null),
    ]),
  )

const ofCompanies = only(({ shares }) => shares > 0, {
  // Nobody expects a company to leave its pace this year.
  21337: ofQuote('dynamic_pe_rate'),
  // An industry index without a name gives null.
  1423: ({ security }) => industries[security.industry] ?? null,
  22001: ofCompany((one) => one.floating * one.base * 0.025),
  21999: ofCompany((one) => one.floating * one.base * 0.0003),
  19330: issuePrice,
  21705: dividendYield,
  9417: ofCompany(returnOnEquity),
  22833: ({ security }) => round(debtRatio(security), 2),
  12848: reported(({ revenue }) => revenue),
  10709: reported(({ profit }) => profit * 1.18),
  10703: reported(({ profit }) => profit),
  22636: reported(
    ({ profit }, one) =>
      (profit / one.shares / companyOf(one).bookPerShare) * (100 - debtRatio(one)),
  ),
  52964: reported(({ grossProfit }) => grossProfit),
  22616: reported(({ revenue, profit }) => (profit / revenue) * 100),
  53020: grown('revenue'),
  53030: grown('operating'),
  28677: grown('profit'),
  // Hardly anything belongs to others.
  22801: grown('profit', ({ seed }) => 3 * (fraction(seed, 139) - 0.5)),
  21589: oneOf(140, '买入', '增持', '中性'),
  // A whole number: a fraction of 0.5 gives 15.
  21595: ({ security }) => Math.floor(fraction(security.seed, 141) * 30),
})

const ofContracts = only(isContract, {
  35908: ({ security }) => security.kind.multiplier,
  55336: (subject) => {
    // A bond hardly moves.
    const isTreasury = subject.security.kind.rule === 'treasuryFuture'
    // Both ranges use the same salt, so only the bounds differ: at 0.5 a treasury future gets 1.25
    // and another contract 11.
    return (isTreasury ? between(142, 0.5, 2) : between(142, 7, 15))(subject)
  },
})

const ofFunds = only((security) => assetClassOf(security) === AssetClass.Fund, {
  30965: ofFund(({ fund }) => `${fund!.house}基金`),
  31547: price,
  // The net value with every payout until now added back, in yuan a share.
  32095: (subject) =>
    round(worthBefore(subject, 0) + paidBetween(dividendsOf(subject.source, subject.security))),
  // The date belongs to the same day index that worthBefore reads for zero days, so date and value
  // match.
  52968: (subject) => dashed(dateOfIndex(subject.security, today(subject) - 1)),
  30947: ({ security }) => dashed(foundingOf(security)),
  30951: () => null,
  31484: unitsOfFund,
  // A count of 0 is shown as no value.
  31486: ({ security }) => unitsOnExchange(security) || null,
  56782: ofFund(managerOf),
  // In hundred millions: 2,500,000,000 gives 25.
  56792: ({ source, security }) =>
    security.fund ? round(scaleOf(source, security) / 1e8, 2) : null,
  31513: returnSince((day) => day - 7),
  31517: returnOfMonths(1),
  31519: returnOfMonths(3),
  31499: returnOfMonths(6),
  31521: returnSince((day) => dayOfDate(Math.floor(dateOfDay(day) / 10_000) * 10_000 + 101) - 1),
  31523: returnOfMonths(12),
  31501: returnOfMonths(24),
  31503: returnOfMonths(36),
  31505: returnOfMonths(60),
  31509: returnEver,
  // Null until a fund has 365 days of net values behind it, as yearlyReturn gives nothing before.
  38702({ source, security }) {
    const yearly = yearlyReturn(source, security)
    return yearly === undefined ? null : round(yearly, 2)
  },
  38690: deepestFall,
  31557: ofIncome('profit'),
  31559: ofIncome('annualization'),
  61938: price,
  // In yuan a share; 61942 gives the same change in per cent.
  61940: (subject) => round(dailyChange(subject)),
  61942: dailyReturn,
})

/** By the vendor's numbers. */
const indicators: Record<string, Indicator> = {
  ...ofCompanies,
  ...ofContracts,
  ...ofFunds,
  ...only(isConvertible, {
    // The part is a fraction: 0.85 shows as 85.
    55932: (subject) => round(unconvertedPart(subject.source, subject.security) * 100, 2),
  }),
  36825: ofQuote('pe_rate'),
  36829: ofQuote('dyn_pb_rate'),
  // A convertible's price is asked of the market at the current moment; other securities show
  // their strike, or null without one.
  39554: ({ source, security }) =>
    isConvertible(security) ? source.market.conversionPrice(security) : (security.strike ?? null),
  39548: ({ security }) => (security.expiry ? dashed(security.expiry) : null),
  35890: deliveryDate,
  35910: ({ security }) => lotOf(security),
  // Cuts "2026-12-25" to "2026-12" and drops the dash, giving 202612. Without a delivery date
  // Number yields NaN, which becomes null.
  35886: (subject) => Number(deliveryDate(subject)?.slice(0, 7).replace('-', '')) || null,
  // Days of the calendar are counted from 1970, so the difference includes weekends and holidays,
  // and turns negative once the expiry has passed.
  39531: ({ source, security }) => {
    if (!security.expiry) return null
    const now = Math.floor(source.market.clock.now() / 86_400_000)
    const { days, indexAt } = calendarFor(security)
    return days[indexAt(dayOfDate(security.expiry))]! - now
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
  // What is left of the issue after conversions: a size of 10 with 0.85 unconverted gives 8.5. No
  // bond or a size of 0 gives null.
  32985(subject) {
    const size = subject.security.bond?.().size
    return size ? round(size * unconvertedPart(subject.source, subject.security), 2) : null
  },
  33135: ofBond(nextExercise),
  40360: ofBond((bond, today) => round(yearsLeft(bond, today))),
  33630: ofBond(({ issuerRating }) => issuerRating),
  33620: ofBond(({ rating }) => rating),
  56490: ofBond(({ rating }) => rating),
  56096: ofBond(() => 100),
  57328: ofBond(({ bondClass }) => bondClassNames[bondClass]),
  57710: ofBond(({ industry }) => industry),
  33592: valued('上清所', 'netPrice'),
  33578: valued('上清所', 'yield'),
  33570: valued('中证', 'netPrice'),
  33564: valued('中证', 'yield'),
  55992: valued('中债', 'netPrice'),
  55990: valued('中债', 'yield'),
  30829: ({ security }) => security.name,
}

/**
 * An unknown id and a figure that does not apply look alike to the caller: both are null. A value
 * of 0 passes unchanged.
 */
export const indicatorValue = (id: string, subject: Subject): Value =>
  indicators[id]?.(subject) ?? null
