import type { FieldValue } from '@/contract/security'
import type { FieldsTable } from '@/contract/server'
import { parseSnapshot } from '@/market_data/live/snapshot/parseSnapshot'

/** Stands in for the terminal around the board: a market of shares, and a server that ranks them at once. */

export type Share = Record<string, FieldValue>

const CLOSE = 12
const LOT = 100

export const keyOfShare = (id: number) => `${600_000 + id}.XSHG`

/** What follows from the price and the volume of a day. */
const derived = (last_px: number, business_amount: number, total: number): Share => ({
  last_px,
  px_change: last_px - CLOSE,
  px_change_rate: (last_px / CLOSE - 1) * 100,
  business_amount,
  business_balance: business_amount * last_px,
  vol_ratio: business_amount / 4e7,
  min5_chgpct: (last_px / CLOSE - 1) * 20,
  turnover_ratio: (business_amount / total) * 100,
  market_value: total * last_px,
  circulation_value: total * last_px * 0.8,
  ttm_pe_rate: last_px * 1.7,
  dyn_pb_rate: last_px / 5,
})

/** A number that differs from share to share, and is the same in every run. */
const spread = (id: number, most: number) => (((id * 7919) % 997) / 997) * most

const shareOf = (id: number): Share => ({
  prod_code: String(600_000 + id),
  prod_name: `股票${id}`,
  hq_type_code: 'XSHG.ESA.M',
  trade_status: 'TRADE',
  shares_per_hand: LOT,
  preclose_px: CLOSE,
  open_px: 12.1,
  high_px: 13,
  low_px: 11.2,
  amplitude: 10 + spread(id * 3, 5),
  entrust_rate: spread(id * 5, 120) - 60,
  total_shares: 1e9 + spread(id, 9e9),
  ...derived(11.5 + spread(id, 1.2), 2e7 + Math.round(spread(id, 4e7)), 1e9 + spread(id, 9e9)),
})

export let shares: Share[] = []

export function openMarket(count: number) {
  shares = Array.from({ length: count }, (_, id) => shareOf(id))
}

/** The next trade of a share: some lots, a tick or two beside the last price. */
export function trade(id: number, seed: number): Share {
  const { last_px, business_amount, total_shares, ...rest } = shares[id]!
  const price = Number(last_px) + (((seed * 31) % 5) - 2) / 100
  const amount = Number(business_amount) + LOT * (1 + (seed % 90))
  const share = {
    ...rest,
    total_shares: total_shares!,
    ...derived(price, amount, Number(total_shares)),
  }
  shares[id] = share
  return share
}

async function sort(query: Record<string, unknown>) {
  const field = String(query.sort_field_name)
  const direction = query.sort_type === 1 ? -1 : 1
  const start = Number(query.start_pos)
  const ranked = shares
    .map((share, id) => ({ id, value: Number(share[field]) }))
    .sort((a, b) => (a.value - b.value) * direction)
    .slice(start, start + Number(query.data_count))
  const fields = String(query.fields).split(',')
  const rows = ranked.map(({ id }) => [keyOfShare(id), fields.map((name) => shares[id]![name])])
  const table = { fields, ...Object.fromEntries(rows) }
  return parseSnapshot(table as FieldsTable, 'array')
}

const nothing = () => undefined
const market = { px_precision: 2 }

Object.assign(globalThis, {
  zuf: {
    channel: { subscribe: () => 0, unSubscribe: nothing, publish: nothing },
    api: {
      logger: { log: nothing },
      platform: { publish: nothing },
      fin: {
        cache: { getMarketSummary: () => market, getHqTypeCode: async () => 'ESA.M' },
        quote: { sort },
      },
    },
  },
})
