/*
 * Answers the option screens' requests with made-up members and makes quotes for them. It extends
 * the `zuf` object that `boardHost.ts` sets up, so that module must have run first. `keys` starts
 * empty and grows as a screen asks for its blocks; the caller holds the same array and pushes
 * `quoteOf` for what is in it.
 */
import type { SnapshotRecord } from '@/contract/security'
import { fxQuoteKinds } from '@/dictionaries/options/strikes'

/** Adds to the stand-in of `boardHost.ts` what the screens of options ask for: any block has one member a term. */
export function serveVolatilities(termCount: number) {
  const terms = Array.from({ length: termCount }, (_, index) => `${index + 1}Y`)
  const members = new Map<string, object>()
  const keys: string[] = []

  function sort({ prod_code }: { prod_code: string }) {
    const block = terms.map((business_term) => {
      const key = `${business_term}${prod_code}`
      const member = { prod_code_all: key, hq_type_code: 'X.VOL', prod_name: key, business_term }
      // A block asked for twice adds no second key, so a key's place in the list stays fixed.
      if (!members.has(key)) keys.push(key)
      members.set(key, member)
      return [key, member] as const
    })
    return Promise.resolve(Object.fromEntries(block))
  }

  const { api } = (globalThis as unknown as { zuf: { api: { fin: Record<string, object> } } }).zuf
  const blocks = fxQuoteKinds.map((kind) => ({ prod_code_all: `VOL.${kind}.C.XBFX` }))
  const summary = { type_grp: { 'XBCFOPV.USD_SOFR_CAP': {} } }
  Object.assign(api, { sa: { track() {} }, session: { getUser: async () => undefined } })
  Object.assign(api.fin.cache!, { getPrimaryMarketSummary: () => summary })
  // Taken before `quote` is replaced below, since all queries but those for `XBFX` still go to it.
  const ofShares = (api.fin.quote as { sort: (query: object) => unknown }).sort
  api.fin.block = { sort }
  api.fin.quote = {
    sort: async (query: { en_hq_type_code?: string }) =>
      query.en_hq_type_code?.startsWith('XBFX') ? blocks : ofShares(query),
  }

  /** Every push changes all volatilities of a quote. */
  function quoteOf(key: string) {
    const times = { market_date: 20261223, data_timestamp: 103000000 }
    // Only the price differs between pushes: a level of 18 gives 18 up to just under 19.
    const groupOf = (level: number) => ({ ...times, last_px: level + Math.random() })
    return {
      ...members.get(key),
      ...groupOf(20),
      tick_size: 4,
      volatility_type: 'ATM (2.60)',
      business_data_grp: [null, groupOf(20), groupOf(18), groupOf(22)],
    } as unknown as SnapshotRecord
  }

  return { keys, quoteOf }
}
