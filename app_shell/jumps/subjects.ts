import type { StockCodeKey } from '@/contract/security'
import {
  HISTORY_DEALS,
  MULTIPLE_PERIODS,
  MULTIPLE_SECURITIES,
  PRICE_DISTRIBUTION,
  TICK_DETAIL,
} from '../functions/functionCodes'
import { useCommonStore } from '../store/common'
import { type QuoteList, useQuotesStore } from '../store/quotes'
import { useShortcutKeyStore } from '../store/shortcutKey'

/** What a view shall show. */
export interface Subject {
  security: StockCodeKey
  /** The list in which the user has found the security. */
  list?: QuoteList
  /** The securities that the quote view steps through, where that isn't a list of his. */
  neighbours?: StockCodeKey[]
  /** How long a bar of the chart, or of the table, lasts. */
  period?: number
}

interface SubjectStore {
  /** Empty until the view has been opened for a security. */
  get: () => Partial<StockCodeKey> | undefined
  put: (subject: Subject) => void
}

const DAYS = 6

/** Where views find what they show, if not among those of all others. */
export const subjectStores: Partial<Record<string, SubjectStore>> = {
  [PRICE_DISTRIBUTION]: {
    get: () => useShortcutKeyStore().priceDistrubutionStock,
    put: ({ security }) => useShortcutKeyStore().setPriceDistrubutionStock(security),
  },
  [HISTORY_DEALS]: {
    get: () => useShortcutKeyStore().historyDealRecord.stock,
    put: ({ security: stock, period = DAYS }) =>
      useShortcutKeyStore().setHistoryDealRecord({ stock, period }),
  },
  [TICK_DETAIL]: {
    get: () => useShortcutKeyStore().tickDetailStock,
    put: ({ security }) => useShortcutKeyStore().setTickDetailStock(security),
  },
  [MULTIPLE_SECURITIES]: {
    get: () => useQuotesStore().multipleSharesData.quoteBoardSelectedStock,
    put: ({ security: quoteBoardSelectedStock, list: marketData }) =>
      useQuotesStore().setMultipleSharesData({ marketData, quoteBoardSelectedStock }),
  },
  [MULTIPLE_PERIODS]: {
    get: () => useShortcutKeyStore().quoteMulticycleStock,
    put: ({ security }) => useShortcutKeyStore().setQuoteMulticycleStock(security),
  },
}

/** A view follows what is in its store for as long as it is open, whoever has put it there. */
export const subjectStoreOf = (code: string): SubjectStore =>
  subjectStores[code] ?? {
    get: () => useShortcutKeyStore().otherSubjects[code],
    put: ({ security }) => useShortcutKeyStore().setOtherSubject(code, security),
  }

/** The security that a view shows: the current one, unless it was opened for another. */
export function securityShownBy(code: string): StockCodeKey {
  const chosen = subjectStoreOf(code).get()
  return chosen?.prod_code ? (chosen as StockCodeKey) : useCommonStore().stockCodeKey
}
