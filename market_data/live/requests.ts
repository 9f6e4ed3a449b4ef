import { log } from '@/app_shell/utils/log'
import { failureText } from '@/app_shell/utils/failureText'
import type { SnapshotRecord } from '@/contract/security'
import type { DataBrowserReply } from '@/contract/server'

/** The servers keep some of the securities from the user, or know none of them, such as one that has expired. */
export type Silence = 'refused' | 'unknown'

/** What live quotes ask of the page's requests. Each one rejects when it fails; none answers an error as data. */
export interface LiveRequests {
  /** By key text ("600000.XSHG"); a security that no server answered is missing. */
  getReal(parameters: {
    en_prod_code: string
    fields: string
  }): Promise<Record<string, SnapshotRecord>>
  whySilent(keys: string[]): Promise<Silence | undefined>
  getPremiumRate(parameters: {
    en_prod_code: string
    qsp_premium_query_type: number
  }): Promise<PremiumRate[]>
  /** Fundamentals by key text. */
  basicPanelSub(keys: string[]): Promise<Record<string, SnapshotRecord> | undefined>
  sortCrossMarket(parameters: {
    en_prod_code: string
    sort_field_name: string
    fields: string
  }): Promise<SnapshotRecord[]>
  /** The data browser's answer to a query record. */
  getFundKline(query: Record<string, unknown>): Promise<DataBrowserReply>
  /**
   * Reads the market tables of these markets anew, together with those of other calls of the same moment.
   * Settles when the page has them, or could not get them.
   */
  updateMarketData(markets: string[]): Promise<void>
  /** Which of some markets, or of all, are at another trading day than the page's tables say. */
  findNewDays(markets?: readonly string[]): Promise<MarketDays>
  /** Remembers which type a security is of. */
  cacheHqTypeCode(snapshot: SnapshotRecord): void
}

export interface MarketDays {
  begun: string[]
  /** Their day is not known. */
  silent: string[]
}

export interface PremiumRate {
  prod_code: string
  finance_mic: string
  hq_type_code: string
  ah_ab_premium_rate?: number | null
  ab_ah_premium_rate?: number | null
}

let provided: LiveRequests | undefined

/** Called once at the start of a page, before anything is subscribed. */
export function provideLiveRequests(requests: LiveRequests) {
  provided = requests
}

export function liveRequests(): LiveRequests {
  if (!provided) throw new Error('The page has no requests yet: call provideLiveRequests first.')
  return provided
}

/** For a query that nobody waits for: its data stay as they are, and the next subscription asks again. */
export function inBackground(query: Promise<void>) {
  query.catch((error: unknown) => {
    log(`Live data could not be fetched: ${failureText(error)}`, 'error')
  })
}
