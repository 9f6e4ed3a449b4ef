import type { FieldValue } from '@/contract/security'
import type { Models } from '../models'
import type { Lever } from '../models/lever'
import type { Series } from '../models/walk'
import type { Security } from '../security'
import type { Draft } from './draft'

/** What a family makes its members from. */
export interface Ground extends Models {
  seed: number
  /** The market's date. */
  date: number
  /** The minute at which the market was started. */
  now: number
  /** The securities that walk, and the members of the families before this one. */
  all: readonly Security[]
  find: (key: string) => Security | undefined
  /** The price of any other security. */
  priceOf: (key: string) => Series
  /** The price of a security that walks, for those who trade while it sleeps. */
  awakeOf: (key: string) => Series
  /** The weighted mean of the day's deals of one that deals every minute. */
  meanOf: (key: string) => Series
  /** The price that its quote shows now. */
  lastOf: (key: string) => number
  /** The price at which a convertible turns into shares on a trading day. */
  conversionPriceOn: (
    convertible: Pick<Security, 'underlying' | 'strike'>,
    dayIndex: number,
  ) => number
  /** What was once in the lists of a family, as it was. */
  past: (family: Family, member: Member) => Security
}

/** `dealTime` finds the market time of today's last deal, if there was one. */
export type FieldOfMoment = (
  minute: number,
  last: number,
  dealTime: () => number | undefined,
) => FieldValue | undefined

/** A field beyond those of every quote: fixed, or read from the minute and the price that is shown. */
export type OwnField = FieldValue | FieldOfMoment

export interface GroupMoment {
  /** The minute of the group's last change. */
  minute: number
  /** The price that the record shows, and the mean of its day's deals. */
  last: number
  mean?: number
  /** Finds the record's last deal of the day, if there was one. */
  lastDeal: () => { turnover: number; side: number } | undefined
}

export interface CurvePoint {
  /** YYYYMMDD */
  date: number
  /** In per cent. */
  rate: number
  /** What one yuan of that date is worth on the day of the release. */
  factor: number
}

export interface Pricing {
  price: Series
  /** Read at its close: what a day is settled at, where that follows from something else. */
  settlement?: Series
  /** What a price set by hand moves. Without one it moves this record and its groups alone. */
  lever?: Lever
  /** The price of the goods themselves, behind a main contract. */
  spot?: Series
  /** The month that a main contract is on a day. */
  month?: (day: number) => Security
  /** The months that trade and are held for a variety's index on a day. */
  months?: (day: number) => readonly Security[]
  /** The contracts whose volume and turnover are those of an index of goods. */
  contracts?: () => readonly Security[]
  /** What a variety's index would have been with the months of a day. */
  asOn?: (day: number) => Series
  /** The key of the index that a fund follows, and the points that make one yuan. */
  holds?: { index: string; points: number }
  /**
   * Further prices by their business type: a side, a yield. Each has quotes, ticks and bars; one that is named without
   * a price has none.
   */
  groups?: Record<number, Series | undefined>
  /** What its first day is measured from, where that is no price of a day before, by business type; 0 is the record's. */
  issuedAt?: Partial<Record<number, number>>
  /** The amounts, in 万元, of groups that are standing orders. */
  sizes?: Record<number, Series>
  /** What a group tells beyond its prices. */
  groupFields?: Record<number, (at: GroupMoment) => Record<string, FieldValue>>
  /** The points, as of a minute, of a curve that is released as a whole. */
  points?: (minute: number) => CurvePoint[]
  /** What a record of flows reports in place of volume and turnover, once so much has been traded on a day. */
  tallies?: (volume: number, dayIndex: number) => [amount: number, balance: number]
  /** Further fields by their names in a quote; they are pushed too. */
  fields?: Record<string, OwnField>
}

type Shared = 'market' | 'type' | 'kind' | 'category'

export interface Member
  extends Omit<Draft, Shared | 'base'>, Partial<Pick<Draft, Shared | 'base'>> {
  /** Called when the member is first quoted. */
  pricing?: () => Pricing
  /** Further records of a code that ends in ".T", by their own endings, as far as they differ. */
  companions?: () => Record<string, Partial<Member>>
  /** The key of the security whose chances it shares, perhaps by the day: it trades the same amounts. */
  tradesAs?: string | ((day: number) => string)
}

/** Securities of one make. What a member does not say for itself, its family says. */
export interface Family extends Pick<Draft, Shared> {
  /** What the market's summary calls its types. */
  typeNames?: Record<string, string>
  /** Listed in the market's detail, in this order. */
  members?: (ground: Ground) => Member[]
  /**
   * On another day its members are others, or trade as others do; the first trading day of a month begins with its
   * evening. They are then all late ones, or none is.
   */
  changes?: 'byDay' | 'byTradingDay'
  /** The members of its date, and those that have left since an earlier day. */
  membersSince?: (ground: Ground, firstDay: number) => Member[]
  /** Members listed after the others, once somebody looks into the family's market: a start does not wait for them. */
  lateMembers?: (ground: Ground) => Member[]
  /** Makes a member that is listed nowhere, when its code is first asked for. */
  memberOf?: (code: string, ground: Ground) => Member | undefined
  /** The codes of a block's members, in the order of its list; also of a list by its market code, whose rows may be blocks. */
  blockOf?: (block: string, ground: Ground) => readonly string[] | undefined
}
