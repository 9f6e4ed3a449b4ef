import { changeFundFinance_mic } from '../identity/securities'

/** Own indexes are made of shares, and what flows through Stock Connect has the day of its quota. */
const others: Partial<Record<string, string>> = {
  'XUDQ-I': 'XSHG',
  'XHKG-SOTU': 'HK2ML',
  'XHKG-NOTU': 'ML2HK',
}

/** The market that tells which trading day another one is at: mostly that itself. */
export const dayMarketOf = (market: string) => others[market] ?? changeFundFinance_mic(market)
