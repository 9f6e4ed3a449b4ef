import type { MarketProduct } from '@/contract/services/fin'
import type { WizardItem } from '@/contract/services/market'

export interface ShortcutRecord {
  /** The hot key. */
  prod_code: string
  prod_name: string
  type: 'shortcuts'
  jp?: string[]
}

/** Replaces the worker's lists. A long list of products comes in several messages, so that the page never stops for long. */
export interface WizardInitMessage {
  type: 'init'
  productDatas: MarketProduct[]
  /** The next message goes on with the list; until its end has come, the former lists are searched. */
  hasMore?: boolean
  shortcutsDatas?: ShortcutRecord[]
}

export interface WizardSearchMessage {
  type: 'search'
  /** Comes back with the answer. */
  id: number
  data: string
  count: number
  shortcuts: boolean
  /** The labels of markets to leave out; "快捷键" for the hot keys. */
  filterMarket: readonly unknown[]
}

export interface WizardAnswer {
  id: number
  items: WizardItem[]
}
