import { logFailure } from '@/app_shell/utils/logFailure'
import type { CacheLookups, NewsRequests, QuoteRequests } from '@/contract/services/market'

/** The servers keep some of the securities from the user, or know none of them, such as one that has expired. */
export type Silence = 'refused' | 'unknown'

/** What live quotes ask of the page's requests. */
export interface LiveRequests
  extends
    Pick<QuoteRequests, 'getFundKline' | 'getPremiumRate' | 'getReal' | 'sortCrossMarket'>,
    Pick<NewsRequests, 'basicPanelSub'>,
    Pick<CacheLookups, 'cacheHqTypeCode' | 'updateMarketData'> {
  whySilent(keys: string[]): Promise<Silence | undefined>
  /** Which of some markets, or of all, are at another trading day than the page's tables say. */
  findNewDays(markets?: readonly string[]): Promise<MarketDays>
}

export interface MarketDays {
  begun: string[]
  /** Markets whose day is not known. */
  silent: string[]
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
    logFailure('Live data could not be fetched', error)
  })
}
