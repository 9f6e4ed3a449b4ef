/*
 * Regroups the flat product list of a market's detail reply under keys of market and type; a reply
 * without that list gives an empty `products`.
 */
import type { MarketDetailData, Product } from '@/contract/services/fin'

type DetailReply = { data: MarketDetailData & { market_detail_prod_grp?: Product[] } }

/** A market's day and its securities, one list for each of its types. */
export function parseMarketDetail(market: string, { data }: DetailReply): MarketDetailData {
  const { hq_market_date, finance_name, trade_section_biz_grp, trade_section_grp } = data
  const products: Record<string, Product[]> = {}
  for (const product of data.market_detail_prod_grp ?? []) {
    // In market `XSHG`, a product of type `ESA.M` goes under `XSHG.ESA.M`.
    const marketCode = `${market}.${product.hq_type_code}`
    ;(products[marketCode] ??= []).push({ ...product, finance_mic: market })
  }
  return { hq_market_date, finance_name, trade_section_biz_grp, trade_section_grp, products }
}
