import type { Page } from 'puppeteer-core'
import type { StockCodeKey } from '@/contract/security'
import type { Terminal } from '../support/terminal'

export interface OpenedView {
  terminal: Terminal
  page: Page
  /** The selector of the view's tab. */
  view: string
}

/** What the tour must know of a view that does not fill by being opened: the default export of "CODE.ts" in this folder. */
export interface Stop {
  /** Gives the opened view its input, as a user would. */
  fill?(opened: OpenedView): Promise<unknown>
  /** Selectors of panels that may be without figures, each with the reason. */
  mayBeEmpty?: Record<string, string>
}

/** The security of all views that show the current one. */
export const share: StockCodeKey = {
  prod_code: '600000',
  finance_mic: 'XSHG',
  hq_type_code: 'ESA.M',
  prod_name: '浦发银行',
}
