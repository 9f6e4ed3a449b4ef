import type { Kind } from './kinds'
import type { Bond } from './models/bonds'
import type { Lever } from './models/lever'
import type { Series } from './models/walk'
import type { Pricing } from './universe/family'

/** A member of an index, and what a unit of its price adds to it. */
export interface Part {
  member: Security
  factor: number
  /** The day at whose close a share that was once new joined. */
  joined?: number
  /** Whether the index had begun before: then only what the share gains from there on counts. */
  isLate?: boolean
}

/** Who runs a fund, and what it holds. */
export interface Mandate {
  style: 'mixed' | 'index' | 'bond' | 'money'
  house: string
  /** The industry or concept that it invests in. */
  theme?: string
  /** The key of the index that it follows. */
  tracks?: string
  /** What a money-market fund earns in a year, in per cent. */
  income?: Series
}

/** What the deals of a day follow from: the seed decides when they are made. */
export interface Trade {
  kind: Kind
  seed: number
}

export interface Security {
  /** The index in the universe. */
  index: number
  code: string
  market: string
  /** The type within the market: "ESA.M". */
  type: string
  name: string
  /** The company's name, where the share's own bears a letter in its first days. */
  company?: string
  kind: Kind
  /** How it trades on a day, where that changes as time goes by. */
  tradeOn?: (day: number) => Trade
  /** Where its prices hover these years. */
  base: number
  /** A seed of the security's own. */
  seed: number
  /** The data vendor's number and code. */
  id: string
  gilCode: string
  /** First- and second-level category of the vendor. */
  category: number
  /** Flags beside the name, up to 47 bits. */
  marker: number
  /** Day of the listing, counted from 1970-01-01. */
  listed: number
  /** Shares in all and in free float; contracts and pairs have none. */
  shares: number
  floating: number
  /** Positions in the lists of industries, regions and concepts; -1 for what is no stock. */
  industry: number
  region: number
  concepts: number[]
  /** What an option or future is written on, and until when. */
  underlying?: string
  expiry?: number
  strike?: number
  call?: boolean
  /** The members that an index is the sum of: on a day, or else as it began. */
  parts?: (dayIndex?: number) => Part[]
  /** Whether old days are summed too, whatever that costs. */
  isAlwaysSummed?: boolean
  bond?: () => Bond
  fund?: Mandate
  /** How the price follows from the models, where it does not walk by itself. */
  pricing?: () => Pricing & { lever: Lever }
  /** The record that a business group belongs to. */
  record?: Security
}

export const keyOf = (security: Security) => `${security.code}.${security.market}`

/** As news and reports call it. */
export const companyNameOf = ({ company, name }: Security) => company ?? name

export const typeCodeOf = (security: Security) => `${security.market}.${security.type}`

/** The data vendor's categories count shares from 100, funds from 200 and so on. */
export const AssetClass = {
  Share: 1,
  Fund: 2,
  Index: 3,
  Bond: 5,
  Future: 6,
  Option: 7,
  Currency: 8,
} as const

export const assetClassOf = ({ category }: Security) => Math.floor(category / 100)

/** Whether a security is the index of a market or a sector, with members behind it. */
export const isIndex = ({ category }: Security) => category === 301

/** An open fund's net value of a day is out on the next; until then there are estimates. */
export const isOpenFund = ({ market }: Security) => market === 'QPLRVT'

export const isConvertible = ({ category }: Security) => category === 516

export const isCommodityFuture = ({ category }: Security) => category === 610

/** China's exchanges settle futures on commodities at the mean price. */
export const isSettledOnMean = (security: Security) =>
  isCommodityFuture(security) && !['worldFuture', 'londonMetal'].includes(security.kind.rule)

export const isFuture = ({ category }: Security) => category >= 610 && category <= 640

/** A convertible has a strike as well, and is none. */
export const isOption = ({ call }: Security) => call !== undefined

/** Futures and options: they have an open interest, and are settled every day. */
export const isContract = (security: Security) => isFuture(security) || isOption(security)
