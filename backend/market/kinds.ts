import type { Step } from './steps'
import type { RuleName } from './time/rules'

/** How a kind of instrument trades; the numbers that make its prices look like its own. */
export interface Kind {
  rule: RuleName
  /** Decimals of a price. */
  decimals: number
  /** The smallest change of a price, where that is not one of the last decimal; else 0. */
  tick: number
  /** The deviation of a day's return in per cent, where the price walks. */
  volatility: number
  /** How closely it follows its region's market. */
  beta: number
  /** The smallest amount of a trade. */
  lot: number
  /** Daily price limit in per cent, 0 for none. */
  limit: number
  /** Levels of the order book, 0 for none. */
  levels: number
  /** Typical volume of a day; shares of a stock's float instead when below 1. */
  volume: number
  /** The chance of a day without any trade. */
  silence: number
  /** A day of its calendar that is sure to be one. */
  silentDay?: number
  /** The smallest changes, where they grow with the price. */
  steps?: readonly Step[]
  /** What one unit of volume at a price of 1 turns over. */
  multiplier: number
  /** The yuan that one unit of volume lends, or pays interest on, where the price is a rate; else 0. */
  lent: number
  /** A spread between bid and offer in smallest changes, at least. */
  spread: number
  /** The chance that a minute brings a deal, or without volume a new quote, where deals are rare; else 0. */
  deals: number
  /** Whether its record changes with a tick only, and bears that tick's time. */
  standsStill: boolean
  /** Whether its price may be zero or negative. */
  isSigned: boolean
  /** Whether it trades at its close for a while after it. */
  hasLateSession: boolean
  /** Whether its price follows from so much that an old day has one every few minutes, to which those between lead. */
  isDear: boolean
}

const stock: Kind = {
  rule: 'share',
  decimals: 2,
  tick: 0,
  volatility: 1.9,
  beta: 1,
  lot: 100,
  limit: 10,
  levels: 5,
  volume: 0.018,
  silence: 0,
  multiplier: 1,
  lent: 0,
  spread: 1,
  deals: 0,
  standsStill: false,
  isSigned: false,
  hasLateSession: false,
  isDear: false,
}

const index: Kind = {
  ...stock,
  volatility: 0.35,
  limit: 0,
  levels: 0,
  volume: 3e10,
  // Members cost some ten yuan a share while their index stands at thousands of points.
  multiplier: 0.004,
}
// Only the mainland counts what an index trades in lots.
const foreignIndex: Kind = { ...index, lot: 1 }

const future: Kind = {
  ...stock,
  rule: 'eveningFuture',
  decimals: 0,
  lot: 1,
  limit: 8,
  volume: 150_000,
  multiplier: 10,
}
const rate: Kind = {
  ...stock,
  rule: 'interbank',
  decimals: 4,
  beta: 0,
  lot: 10_000_000,
  limit: 0,
  levels: 1,
  volume: 4e9,
  multiplier: 0.01,
  spread: 50,
}
const pair: Kind = {
  ...stock,
  rule: 'aroundTheClock',
  decimals: 4,
  lot: 1,
  limit: 0,
  levels: 1,
  volume: 60_000,
  spread: 3,
}

const fixing: Kind = { ...rate, levels: 0, volume: 0, isSigned: true }

const volatility: Kind = {
  ...pair,
  decimals: 2,
  levels: 0,
  volume: 0,
  isSigned: true,
  isDear: true,
}

export const kinds = {
  stock,
  growth: { ...stock, volatility: 2.6, beta: 1.15, limit: 20, volume: 0.025, hasLateSession: true },
  beijing: { ...stock, volatility: 2.8, beta: 0.8, limit: 30, volume: 0.02 },
  special: { ...stock, limit: 5 },
  dollarShare: { ...stock, decimals: 3, volatility: 1.1, beta: 0.5, volume: 0.002, silence: 0.03 },
  hongKong: {
    ...stock,
    rule: 'hongKong',
    decimals: 3,
    limit: 0,
    levels: 10,
    lot: 500,
    volume: 0.004,
    silence: 0.04,
  },
  america: { ...stock, rule: 'america', limit: 0, levels: 1, lot: 1, volume: 0.008 },
  etf: { ...stock, decimals: 3, volatility: 0.6, volume: 3e8 },
  fund: { ...stock, decimals: 3, volatility: 0.5, volume: 8e5, silence: 0.1 },
  convertible: { ...stock, decimals: 3, lot: 10, limit: 20, volume: 1.5e6 },
  bond: { ...stock, decimals: 3, lot: 10, volume: 3e5 },
  repo: { ...stock, decimals: 3, lot: 10, limit: 0, volume: 2e8, lent: 100 },
  index,
  plateIndex: { ...index, volatility: 0.2, volume: 2e9 },
  hongKongIndex: { ...foreignIndex, rule: 'hongKong', volume: 2e9 },
  northbound: { ...index, rule: 'northbound' },
  southbound: { ...foreignIndex, rule: 'southbound' },
  americanIndex: { ...foreignIndex, rule: 'america', volume: 3e9 },
  dollarIndex: { ...foreignIndex, rule: 'aroundTheClock', volume: 0 },
  europeanIndex: { ...foreignIndex, rule: 'europe', volume: 5e8 },
  londonIndex: { ...foreignIndex, rule: 'london', volume: 5e8 },
  asianIndex: { ...foreignIndex, rule: 'asia', volume: 8e8 },
  indexFuture: { ...future, rule: 'share', limit: 10 },
  treasuryFuture: { ...future, rule: 'treasuryFuture', limit: 2 },
  future,
  dayFuture: { ...future, rule: 'dayFuture' },
  metalFuture: { ...future, rule: 'nightFuture' },
  preciousFuture: { ...future, rule: 'longNightFuture' },
  worldFuture: { ...future, rule: 'worldFuture', decimals: 2, limit: 0, volume: 90_000 },
  option: { ...future, limit: 0 },
  interbankBond: { ...rate, volume: 6e8, standsStill: true },
  bondQuote: { ...rate, levels: 0, volume: 0, deals: 0.25, standsStill: true },
  bondValuation: { ...rate, rule: 'valuation', levels: 0, volume: 0 },
  bondIndex: { ...rate, volatility: 0.06, levels: 0, volume: 0 },
  moneyRate: { ...rate, levels: 0, lot: 100_000, isSigned: true, lent: 1 },
  shibor: { ...fixing, rule: 'shibor' },
  repoFixing: { ...fixing, rule: 'repoFixing' },
  loanPrime: { ...fixing, rule: 'loanPrime' },
  swapDeal: { ...rate, levels: 0, volume: 2e9, deals: 0.15, isSigned: true, lent: 1 },
  swapQuote: { ...fixing, deals: 1 },
  swapCurve: fixing,
  closingCurve: { ...fixing, rule: 'closingCurve' },
  benchmark: { ...fixing, rule: 'benchmark' },
  parity: { ...fixing, rule: 'parity' },
  pair,
  interbankPair: { ...pair, rule: 'foreignExchange', volume: 40_000 },
  swapPoints: { ...pair, rule: 'foreignExchange', decimals: 2, levels: 0, isSigned: true },
  gold: { ...pair, rule: 'interbank', decimals: 2, volume: 30_000, spread: 10 },
  spread: { ...future, limit: 0, levels: 1, volume: 20_000, multiplier: 1, isSigned: true },
  volatility,
  fxVolatility: { ...volatility, decimals: 3 },
  interbankFxVolatility: { ...volatility, rule: 'foreignExchange', decimals: 4 },
  interbankRateVolatility: { ...volatility, rule: 'interbank' },
} satisfies Record<string, Kind>

export type KindName = keyof typeof kinds
