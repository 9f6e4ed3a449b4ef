import { defineStore } from 'pinia'
import type { StockCodeKey } from '@/contract/security'

type Chosen = Partial<StockCodeKey>

/** The security of the in-depth material, with the page that shows it. */
export interface DeepMaterial {
  code?: string
  name?: string
  marketCode?: string
  categoryCode?: string
  funcID?: string
  gilCode?: string
  hqMarketCode?: string
  /** The section of the page to open. */
  nodeid?: string | null
}

/** What the view that opens next shall show. */
export const useShortcutKeyStore = defineStore('shortcutKey', {
  state: () => ({
    priceDistrubutionStock: {} as Chosen,
    tickDetailStock: {} as Chosen,
    historyDealRecord: { stock: {} as Chosen, period: 6 },
    /** The quote view comes back as it was left. */
    goBackQuote: false,
    deepMaterial: {} as DeepMaterial,
    quoteMulticycleStock: {} as Chosen,
    /** Of the views that have no place of their own here, by their codes. */
    otherSubjects: {} as Partial<Record<string, Chosen>>,
  }),

  actions: {
    setPriceDistrubutionStock(stock: Chosen) {
      this.priceDistrubutionStock = stock
    },
    setTickDetailStock(stock: Chosen) {
      this.tickDetailStock = stock
    },
    setHistoryDealRecord(record: { stock: Chosen; period: number }) {
      this.historyDealRecord = record
    },
    setGoBackQuote(goBack: boolean) {
      this.goBackQuote = goBack
    },
    setDeepMaterial(material: DeepMaterial) {
      this.deepMaterial = material
    },
    setQuoteMulticycleStock(stock: Chosen) {
      this.quoteMulticycleStock = stock
    },
    setOtherSubject(code: string, stock: Chosen) {
      this.otherSubjects[code] = stock
    },
  },
})
