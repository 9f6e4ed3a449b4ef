import { defineStore } from 'pinia'
import { markRaw } from 'vue'
import type { StockCodeKey } from '@/contract/security'
import { useCommonStore } from './common'

/** A list of securities that the quote view steps through. */
export interface QuoteList {
  name?: string
  items: StockCodeKey[]
}

export interface QuoteBoardTab {
  id: string | number
  name?: string
  [member: string]: unknown
}

const raw = <T extends object>(value: T | null | undefined) => (value ? markRaw(value) : null)

/** The boards' tabs and the lists that views hand to one another. */
export const useQuotesStore = defineStore('quotes', {
  state: () => ({
    quoteBoardTabs: [] as QuoteBoardTab[],
    quoteBoardSelectedTab: null as QuoteBoardTab | null,
    /** What a board prepares for the next jump to the quote view. */
    prepareMarketData: null as QuoteList | null,
    /** The quote list last used in a tab of the main window. */
    currentTabLastQuote: {} as Record<string, string | number>,
    marketData: null as QuoteList | null,
    showMultipleShares: false,
    quoteBoardSortFieldName: '',
    multipleSharesData: {} as {
      marketData?: QuoteList
      quoteBoardSelectedStock?: StockCodeKey
    },
    /** Every new value opens the watch-list group manager with its settings. */
    showNewPlate: { newPlateShow: false } as { newPlateShow: boolean } & Record<string, unknown>,
  }),

  getters: { quoteMarketData: ({ marketData }) => marketData },

  actions: {
    setQuoteBoardTabs(tabs: QuoteBoardTab[]) {
      this.quoteBoardTabs = tabs
    },
    addQuoteBoardTab(tab: QuoteBoardTab) {
      if (!this.quoteBoardTabs.some(({ id }) => id === tab.id)) this.quoteBoardTabs.push(tab)
      this.quoteBoardSelectedTab = tab
    },
    /** A neighbour takes the place of a selected tab that goes. */
    delQuoteBoardTab({ id }: Pick<QuoteBoardTab, 'id'>) {
      const tabs = this.quoteBoardTabs
      const index = tabs.findIndex((tab) => tab.id === id)
      if (index < 0) return
      if (this.quoteBoardSelectedTab?.id === id)
        this.quoteBoardSelectedTab = tabs[index - 1] ?? tabs[index + 1] ?? null
      tabs.splice(index, 1)
    },
    setQuoteBoardSelectedTab(tab: QuoteBoardTab | null) {
      this.quoteBoardSelectedTab = tab
    },
    setMarketData(data?: QuoteList | null) {
      useCommonStore().updateCurrProductList(data?.items ?? [])
      this.marketData = raw(data)
    },
    updatePrepareMarketData(data: QuoteList | null) {
      this.prepareMarketData = raw(data)
    },
    updateCurrentTabLastQuote({
      selectedId,
      quoteId,
    }: {
      selectedId: string
      quoteId: string | number
    }) {
      this.currentTabLastQuote[selectedId] = quoteId
    },
    setShowMultipleShares(isShown: boolean) {
      this.showMultipleShares = isShown
    },
    setQuoteBoardSortFieldName(name: string) {
      this.quoteBoardSortFieldName = name
    },
    setMultipleSharesData(data: {
      marketData?: QuoteList
      quoteBoardSelectedStock?: StockCodeKey
    }) {
      this.multipleSharesData = data
    },
    setShowNewPlate(settings: { newPlateShow: boolean } & Record<string, unknown>) {
      this.showNewPlate = settings
    },
  },
})
