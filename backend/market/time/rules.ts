import { timeToMinutes, type TradeSection } from '@/dictionaries/time/sessions'
import type { Security } from '../security'
import { calendarOf, dateOfDay, type Region } from './calendar'

/** When a group of securities trades, in its market's own time. */
export interface TradeRule {
  /** The number under which a market's detail lists it. */
  id: number
  region: Region
  sections: TradeSection[]
  /** The first sections that belong to the evening before. */
  nightSections: number
  /** Minutes of opening auction, and how many of them still take orders. */
  auction: number
  auctionOrders: number
  /** Trading minutes of the whole day. */
  minutes: number
  /** A price that is fixed once a day has a day of one minute; until then the day before stands. */
  isFixing: boolean
  /** Whether the price is fixed on one day of a month alone. */
  isMonthly: boolean
  /** The hours of the calendar's short days. */
  short?: TradeRule
}

/** A rule as it holds on a day: the eves of some holidays end early, and no night leads over a holiday. */
export const ruleOn = (rule: TradeRule, dayIndex: number): TradeRule =>
  rule.short && calendarOf(rule.region).isShort(dayIndex) ? rule.short : rule

function section(text: string): TradeSection {
  const [open_time = 0, close_time = 0] = text.split('-').map(Number)
  return {
    open_time,
    close_time,
    open_min: timeToMinutes(open_time),
    close_min: timeToMinutes(close_time),
  }
}

export function lengthOf({ open_time, close_time }: TradeSection): number {
  const length = timeToMinutes(close_time) - timeToMinutes(open_time)
  return length > 0 ? length : length + 1440
}

const rows = {
  share: ['china', '930-1130 1300-1500', 0, 15],
  treasuryFuture: ['china', '930-1130 1300-1515', 0, 5],
  dayFuture: ['china', '900-1015 1030-1130 1330-1500', 0, 5],
  eveningFuture: ['china', '2100-2300 900-1015 1030-1130 1330-1500', 1, 5],
  nightFuture: ['china', '2100-100 900-1015 1030-1130 1330-1500', 1, 5],
  longNightFuture: ['china', '2100-230 900-1015 1030-1130 1330-1500', 1, 5],
  interbank: ['china', '900-1200 1330-1700', 0, 0],
  foreignExchange: ['china', '930-2330', 0, 0],
  hongKong: ['hongKong', '930-1200 1300-1600', 0, 30, '930-1200'],
  northbound: ['connect', '930-1130 1300-1500', 0, 15],
  southbound: ['connect', '930-1200 1300-1600', 0, 30, '930-1200'],
  america: ['america', '930-1600', 0, 0, '930-1300'],
  europe: ['europe', '900-1730', 0, 0],
  asia: ['world', '900-1500', 0, 0],
  aroundTheClock: ['world', '800-800', 0, 0],
  metal: ['west', '800-800', 0, 0],
  worldFuture: ['west', '800-700', 0, 0],
  parity: ['china', '915-916', 0, 0],
  shibor: ['china', '1100-1101', 0, 0],
  repoFixing: ['china', '1130-1131', 0, 0],
  closingCurve: ['china', '1630-1631', 0, 0],
  benchmark: ['world', '900-901', 0, 0],
  valuation: ['china', '1700-1701', 0, 0],
  loanPrime: ['china', '900-901', 0, 0],
  hongKongFixing: ['hongKong', '1115-1116', 0, 0],
  japaneseFixing: ['world', '1200-1201', 0, 0],
  europeanFixing: ['west', '1800-1801', 0, 0],
  americanFixing: ['america', '1900-1901', 0, 0],
  london: ['london', '900-1730', 0, 0],
  londonMetal: ['london', '800-700', 0, 0],
  londonOption: ['london', '800-800', 0, 0],
} satisfies Record<string, [Region, string, number, number, string?]>

export type RuleName = keyof typeof rows

function ruleOf(
  id: number,
  region: Region,
  sections: TradeSection[],
  nightSections: number,
  auction: number,
): TradeRule {
  const minutes = sections.reduce((sum, one) => sum + lengthOf(one), 0)
  return {
    id,
    region,
    sections,
    nightSections,
    auction,
    auctionOrders: Math.ceil((auction * 2) / 3),
    minutes,
    isFixing: minutes === 1,
    isMonthly: false,
  }
}

const sectionsOf = (text: string) => text.split(' ').map(section)

export const tradeRules = Object.fromEntries(
  Object.entries(rows).map(([name, [region, text, nights, auction, shortText]], index) => {
    const sections = sectionsOf(text)
    const short = shortText ? sectionsOf(shortText) : nights ? sections.slice(nights) : undefined
    const rule: TradeRule = {
      ...ruleOf(index + 1, region as Region, sections, nights, auction),
      isMonthly: name === 'loanPrime',
      short: short && ruleOf(index + 1, region as Region, short, 0, auction),
    }
    return [name, rule]
  }),
) as Record<RuleName, TradeRule>

export const regionOf = ({ kind }: Security): Region => tradeRules[kind.rule].region

/** The trading days of a security. */
export const calendarFor = (security: Security) => calendarOf(regionOf(security))

/** YYYYMMDD of a trading day. */
export const dateOfIndex = (security: Security, dayIndex: number) =>
  dateOfDay(calendarFor(security).days[dayIndex]!)

export const hoursOn = ({ kind }: Security, dayIndex: number): TradeRule =>
  ruleOn(tradeRules[kind.rule], dayIndex)
