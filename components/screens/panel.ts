import type { StockCodeKey } from '@/contract/security'

/** The list that a selected security stands in: the quote page steps through it, "多股同列" shows it. */
export interface PanelList {
  name?: string
  items: StockCodeKey[]
}

/** What the user did in a panel. The screen adds its own name and reports it. */
export type PanelReport = { eventName: string } & Record<string, unknown>

/** All that a panel tells its screen. A security may carry more than its code: a pair its `money_type`. */
export interface PanelEvents<Security extends StockCodeKey = StockCodeKey> {
  /** The panel has the keyboard. */
  focus: []
  handleBuryPoint: [report: PanelReport]
  /** Without a security for a row that has no quotes of its own to show. */
  changeSelectedStock: [security: Security | undefined, list?: PanelList]
}

export interface PanelProps {
  /** The panel holds the screen's focus mark. When it loses it, it drops its highlight. */
  selected?: boolean
}
