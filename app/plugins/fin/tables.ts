/*
 * Turns the raw replies of quote servers into the tables that pages use. Both readers pass the
 * reply through soundRecords before they touch its members. readSummaries files markets, and the
 * types within them, under their codes; readDetail builds the securities of one market and adds
 * their search keys.
 */
import type {
  MarketDetailData,
  MarketSummaries,
  MarketSummaryEntry,
  MarketProduct,
  MarketTypeSummary,
} from '@/contract/services/fin'
import { soundRecords } from '@/dictionaries/market/soundRecords'
import { marketOfTable, rootOf } from '@/dictionaries/market/tableMarkets'
import { searchKeys } from '@/dictionaries/identity/searchKeys'

interface SummaryReply {
  data: {
    finance_mic_grp: (Omit<MarketSummaryEntry, 'type_grp'> & { type_grp?: MarketTypeSummary[] })[]
  }
}

/**
 * These members are copied to a summary by name; others are dropped, apart from the market code
 * and the types, which are built separately.
 */
const summaryMembers = [
  'finance_name',
  'market_date',
  'mic_abbr',
  'init_date',
  'timezone',
  'timezone_code',
  'dst',
  'market_level',
  'market_delay_mins',
] as const

export function readSummaries(reply: unknown): MarketSummaries {
  const markets = soundRecords(reply as SummaryReply).data.finance_mic_grp
  return Object.fromEntries(
    markets.map((market) => {
      const finance_mic = marketOfTable(market.finance_mic)
      const members = summaryMembers.map((name) => [name, market[name]])
      const types = (market.type_grp ?? []).map((type) => {
        // Type "ESA.M" of market "XSHG" is filed under "XSHG.ESA.M", so equal types of two markets
        // stay apart.
        const market_code = `${finance_mic}.${type.hq_type_code}`
        return [market_code, { ...type, market_code }]
      })
      const entry = {
        ...Object.fromEntries(members),
        finance_mic,
        type_grp: Object.fromEntries(types),
      }
      return [finance_mic, entry as MarketSummaryEntry]
    }),
  )
}

interface DetailReply {
  data?: (MarketDetailData & { market_detail_prod_grp?: MarketProduct[] }) | null
}

/**
 * Given to replace as plain text, it is removed once, at its first place in the name.
 */
const SPOT_QUOTE = '即期报价'

/** The securities of a market with their search keys; nothing where the server has no table of it. */
export function readDetail(market: string, reply: unknown): MarketDetailData | undefined {
  const data = soundRecords(reply as DetailReply).data ?? {}
  const { hq_market_date, finance_name, trade_section_biz_grp, trade_section_grp } = data
  // An empty table would take the place of the one that pages have.
  if (!hq_market_date && !data.market_detail_prod_grp) return undefined
  // A table may cover one part of a market: "BONDCFES.FBR" gives its securities the market
  // "BONDCFES".
  const finance_mic = rootOf(market)
  const products = (data.market_detail_prod_grp ?? []).map((product) => ({
    ...product,
    finance_mic,
    prod_name: product.prod_name?.replace(SPOT_QUOTE, '') ?? '',
  }))
  // The keys come back in the order of the names, so the index joins them to their products. The
  // suffix has to be gone by now, or its letters would be part of the keys.
  const keys = searchKeys(products.map(({ prod_name }) => prod_name))
  products.forEach((product, i) => product.prod_name && (product.jp = keys[i]))
  return { hq_market_date, finance_name, trade_section_biz_grp, trade_section_grp, products }
}
