import type { PanelTab } from '@/components/quotes/detail/useChosenTab'
import type { StockCodeKey } from '@/contract/security'
import { findStockCategory, marketCodeOf } from '@/dictionaries/identity/category'

/** What decides the panels of the page. */
export interface Subject {
  security: StockCodeKey
  marketCode: string
  /** 0 for a market that no table knows. */
  category: number
  /** Quotes mark the security as a convertible bond. */
  isConvertible?: boolean
  /** The chart shows bars. */
  showsBars?: boolean
}

export function subjectOf(security: StockCodeKey): Subject {
  const marketCode = marketCodeOf(security)
  return { security, marketCode, category: findStockCategory(marketCode, 0) }
}

type Test = (subject: Subject) => boolean

export const ofCategory =
  (...categories: number[]): Test =>
  ({ category }) =>
    categories.includes(category)

export interface TabRule extends PanelTab {
  of: Test
}
