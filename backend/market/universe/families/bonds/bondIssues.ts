import { words } from '@/dictionaries/words'
import type { Bond, Rating } from '../../../models/bonds'
import type { SpreadName } from '../../../models/curves'
import { DAY } from '../../../models/walk'
import { fraction, hash, pick } from '../../../random'
import { round } from '../../../round'
import type { Security } from '../../../security'
import { dateOfDay, dayOfDate } from '../../../time/calendar'
import { dateInMonth, monthOfDate } from '../../../time/months'
import type { Ground } from '../../family'
import { industries, regions } from '../../sectors'

export interface Issuer extends Pick<
  Bond,
  'enterprise' | 'issuerRating' | 'cityInvestment' | 'industry' | 'region'
> {
  /** As it stands in the names of its bonds. */
  short: string
  name: string
}

/** The better a rating, the more issuers have it. */
const ratings = words('AAA AAA AAA AAA AAA AAA AA+ AA+ AA+ AA+ AA AA AA AA- A+') as Rating[]
const enterprises = words('YQ YQ DFQ DFQ DFQ MQ MQ MQ WZ OTHER') as Bond['enterprise'][]
const municipalities = words('北京 上海 天津 重庆')
const autonomousRegions = words('广西 新疆 内蒙古 宁夏 西藏')

export const stateIssuer = (short: string, name: string): Issuer => ({
  short,
  name,
  enterprise: 'OTHER',
})

export const companyIssuer = ({ name, seed, industry, region }: Security): Issuer => ({
  short: name,
  name: `${name}股份有限公司`,
  enterprise: pick(enterprises, fraction(seed, 221)),
  issuerRating: pick(ratings, fraction(seed, 222)),
  cityInvestment: 'CYZ',
  industry: industries[industry],
  region: regions[region],
})

/** Who issues bonds, by their sort. */
export function issuersOf({ seed, all }: Ground) {
  const companies = all
    .filter(({ type, name }, index) => type === 'ESA.M' && index % 4 === 0 && !/\*|银行/.test(name))
    .map(companyIssuer)
  const cities = regions.flatMap((region, index) =>
    ['城投', '交投', '国资', '建投'].map((word, sort): Issuer => ({
      short: region + word,
      name: `${region}${word}集团有限公司`,
      enterprise: 'DFQ',
      issuerRating: pick(ratings, fraction(seed, index, sort, 223) * 0.85),
      cityInvestment: 'CTZ',
      industry: '建筑装饰',
      region,
    })),
  )
  const banks = regions.map((region, index): Issuer => ({
    short: `${region}银行`,
    name: `${region}银行股份有限公司`,
    enterprise: 'DFQ',
    issuerRating: index < 20 ? 'AAA' : 'AA+',
    industry: '银行',
    region,
  }))
  const provinces = regions.map((region): Issuer => {
    const rank = municipalities.includes(region)
      ? '市'
      : autonomousRegions.includes(region)
        ? '自治区'
        : '省'
    return { ...stateIssuer(region, `${region}${rank}人民政府`), region }
  })
  return { companies: [...companies, ...cities, ...cities], cities, banks, provinces }
}

/** A sort of bonds, and how many of it are outstanding. */
export interface Programme {
  bondClass: string
  category: number
  count: number
  /** Terms in months, each as likely as the others. */
  months: number[]
  issuers: Issuer[]
  /** Without one the issuer's rating decides. */
  spread?: SpreadName
  /** Whether yields are read from its bonds. */
  isWatched?: boolean
  /** "{yy}{issuer}MTN{###}": year, issuer, and the issuer's running number of the year. */
  name: string
}

export interface Issue {
  programme: Programme
  seed: number
  issuer: Issuer
  issued: number
  months: number
  year: string
  name: string
  /** How many bonds the programme had issued before. */
  number: number
  /** The bond's place among the issues of its year, from 1. */
  ofYear: number
  /** Tell whether yields are read from it on a day, each for a term. */
  watches: ((day: number) => boolean)[]
  /** The last day on which the bond is listed. */
  leaves: number
}

const FIRST_ISSUE = dayOfDate(20040101)

/** Days from a bond's issue to its place in the lists. */
const LISTED_AFTER = 3

/** Days in the lists after which a long bond makes room for the next one. */
export const LONGEST_LISTED = 4000

/** The day so many months after an issue on which it pays. */
function payDayAfter(issued: number, months: number): number {
  const date = dateOfDay(issued)
  return dayOfDate(dateInMonth(monthOfDate(date) + months, Math.min(28, date % 100)))
}

/** A place of a programme: shortly before its bond matures, the next one is issued. */
function placeOf({ months: terms }: Programme, seed: number) {
  const months = pick(terms, fraction(seed, 1))
  // Long bonds leave the market early: it would grow for ever otherwise.
  const every = Math.min(months * 30 - 12, LONGEST_LISTED)
  const first = FIRST_ISSUE + Math.floor(fraction(seed, 2) * every)
  const issuedAt = (turn: number) => {
    const day = first + turn * every
    // Nothing is issued on a weekend.
    return day - Math.max(0, ((day + 3) % 7) - 4)
  }
  const leavesAfter = (turn: number) =>
    every < LONGEST_LISTED
      ? payDayAfter(issuedAt(turn), months) - 1
      : issuedAt(turn + 1) + LISTED_AFTER - 1
  /** The turns that were issued before a day. */
  const turnsBefore = (day: number) => {
    let turns = Math.max(0, Math.ceil((day + 2 - first) / every))
    while (turns > 0 && issuedAt(turns - 1) >= day) turns--
    return turns
  }
  return { seed, months, issuedAt, leavesAfter, turnsBefore }
}

const YEAR = 365.25

/** The terms that yields are read at. */
const watchedTerms = [1, 2, 3, 5, 7, 10, 30]

/** Yields are read from the listed bonds that have most nearly one of these terms to run. */
function watch(issues: readonly Issue[]) {
  const ends = issues.map(({ issued, months }) => issued + (months / 12) * YEAR)
  for (const term of watchedTerms) {
    let [known, nearest]: [number?, Issue?] = []
    function turnTo(day: number) {
      let least = Infinity
      for (const [index, issue] of issues.entries()) {
        const distance = Math.abs(ends[index]! - day - term * YEAR)
        if (distance >= least || day < issue.issued + LISTED_AFTER || day > issue.leaves) continue
        ;[least, nearest] = [distance, issue]
      }
      known = day
    }
    const watchedOn = (day: number) => {
      if (day !== known) turnTo(day)
      return nearest
    }
    for (const issue of issues) issue.watches.push((day) => watchedOn(day) === issue)
  }
}

/**
 * The bonds of a programme that are listed on a day, or have been since an earlier one; the oldest first. Tomorrow they
 * are the same ones: what was issued is counted with all that has matured since.
 */
export function issuesOf(
  programme: Programme,
  seed: number,
  today: number,
  firstDay = today,
): Issue[] {
  const end = today - LISTED_AFTER + 1
  const places = Array.from({ length: programme.count }, (_, index) =>
    placeOf(programme, hash(seed, index)),
  )
  const oldest = places.map(({ issuedAt, leavesAfter, turnsBefore }) => {
    const newest = turnsBefore(end - today + firstDay) - 1
    return issuedAt(newest > 0 && leavesAfter(newest - 1) >= firstDay ? newest - 1 : newest)
  })
  const firstYear = Math.floor(dateOfDay(Math.min(...oldest)) / 10_000)
  const since = dayOfDate(firstYear * 10_000 + 101)

  let count = 0
  const issues: Issue[] = []
  for (const { seed: own, months, issuedAt, leavesAfter, turnsBefore } of places) {
    const [from, until] = [turnsBefore(since), turnsBefore(end)]
    count += from
    for (let turn = from; turn < until; turn++) {
      const seed = hash(own, turn)
      const [issuer, issued] = [pick(programme.issuers, fraction(seed, 3)), issuedAt(turn)]
      const unnamed = { year: '', name: '', number: 0, ofYear: 0, watches: [] }
      const leaves = leavesAfter(turn)
      issues.push({ programme, seed, issuer, issued, months, leaves, ...unnamed })
    }
  }
  issues.sort((a, b) => a.issued - b.issued)
  if (programme.isWatched) watch(issues)

  const [, start = '', hashes = '', ending = ''] = /^\{yy\}(.*)\{(#+)\}(.*)$/.exec(programme.name)!
  const numbers = new Map<string, number>()
  const next = (stem: string) => {
    const number = (numbers.get(stem) ?? 0) + 1
    numbers.set(stem, number)
    return number
  }
  for (const issue of issues) {
    issue.number = count++
    issue.year = String(dateOfDay(issue.issued)).slice(2, 4)
    issue.ofYear = next(issue.year)
    const stem = issue.year + start.replace('{issuer}', issue.issuer.short)
    issue.name = stem + String(next(stem)).padStart(hashes.length, '0') + ending
  }
  return issues.filter(({ leaves }) => leaves >= firstDay)
}

const clauses = words('BHQ BHQ BHQ BHQ BHQ BHQ HS HS HS SH KDH YXZ') as Bond['clause'][]
const enhancements = words('WDB WDB WDB WDB WDB DBR DBR DYZ') as Bond['enhancement'][]
const floating = words('SHIBOR DEPO OTHER') as Bond['couponType'][]

/** The terms of an issue. Its coupon is what its curve asked on the day of the issue. */
export function bondOf(
  issue: Pick<Issue, 'programme' | 'seed' | 'issuer' | 'issued' | 'months'> &
    Partial<Pick<Issue, 'leaves'>>,
  { curves }: Ground,
): Bond {
  const { programme, seed, issued, months } = issue
  const { short: _short, name, ...ofIssuer } = issue.issuer
  const { issuerRating } = ofIssuer
  const years = months / 12
  const isCredit = issuerRating !== undefined && years > 1
  const enhancement = isCredit ? pick(enhancements, fraction(seed, 4)) : 'WDB'
  // A guarantor lends its own rating.
  const rating = enhancement === 'DBR' ? 'AAA' : issuerRating
  const spread = programme.spread ?? rating!
  // Long bonds of the state pay twice a year, what lasts a year or less only at its end.
  const coupons = Math.max(1, years * (years >= 10 && !issuerRating ? 2 : 1))
  const mayFloat = years > 1 && programme.bondClass !== 'GZ' && programme.bondClass !== 'DFZ'
  return {
    ...ofIssuer,
    seed,
    bondClass: programme.bondClass,
    spread,
    issuer: name,
    issued,
    listed: { from: issued + LISTED_AFTER, until: issue.leaves ?? Infinity },
    matures: payDayAfter(issued, months),
    payDays: Array.from({ length: coupons + 1 }, (_, passed) =>
      passed ? payDayAfter(issued, (months / coupons) * passed) : issued,
    ),
    years,
    coupons,
    coupon: round(curves.yieldOf(spread, years, issued * DAY + 600), 2),
    size: Math.ceil(fraction(seed, 5) * 30) * (issuerRating ? 1 : 60),
    rating,
    enhancement,
    clause: isCredit ? pick(clauses, fraction(seed, 6)) : 'BHQ',
    couponType: mayFloat && fraction(seed, 7) < 0.06 ? pick(floating, fraction(seed, 8)) : 'GX',
  }
}
