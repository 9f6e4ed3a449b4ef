import { spreadMarketSuffix } from '@/market_data/currencies'

/** What the two screens that show a spread do differently. */
export interface SpreadScreen {
  name: string
  /** The market under which the servers compute the spreads. */
  market: string
  /** Begins the names of the screen's usage events. */
  trackEventName: string
  /** The screen swaps the legs, and has the matrix of their contracts. */
  isArbitrage: boolean
}

export const spreadScreen: SpreadScreen = {
  name: '价差分析',
  market: spreadMarketSuffix.jcfx,
  trackEventName: 'spreads_analyze',
  isArbitrage: false,
}

export const arbitrageScreen: SpreadScreen = {
  name: '套利分析',
  market: spreadMarketSuffix.tlfx,
  trackEventName: 'arbitrage_analyze',
  isArbitrage: true,
}
