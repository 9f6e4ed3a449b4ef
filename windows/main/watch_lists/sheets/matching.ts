/*
 * Turns sheet rows into securities by grouping the products under the codes that the rows ask for,
 * then choosing one product for each row. A row without a candidate is dropped.
 */
import type { MarketProduct } from '@/contract/services/fin'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { changeFundFinance_mic, withOwnMarket } from '@/dictionaries/identity/securities'
import type { ImportRow } from './reading'

/** What a code most likely means, where it is used in several markets. */
const marketOrder = (
  'XSHE.ESA.M XSHG.ESA.M XSHE.ESB XSHG.ESB XSHE.MRI XSHG.MRI XSHE.EU XSHG.EU XSHE.D XSHG.D ' +
  'XSHE.ESA.SMSE XSHE.ESA.GEM XSHE.EM.SF XSHG.EM.LOF XSHG.EM.ETF XSHE.EM.LOF XSHE.EM.ETF XSHE.EM.CEF'
).split(' ')

function rankOf(product: MarketProduct) {
  // Markets outside the list share the last rank.
  const rank = marketOrder.indexOf(marketCodeOf(product))
  return rank < 0 ? marketOrder.length : rank
}

/**
 * The stated market decides first, then an equal name that is not empty, then the rank; among
 * equal ranks the earlier product wins. No candidates give undefined.
 */
function choose(candidates: MarketProduct[], { prod_name, finance_mic }: ImportRow) {
  const market = /^of$/i.test(finance_mic) ? changeFundFinance_mic('OF') : finance_mic
  return (
    candidates.findLast((each) => each.finance_mic === market) ??
    candidates.findLast((each) => prod_name && each.prod_name === prod_name) ??
    candidates.toSorted((a, b) => rankOf(a) - rankOf(b))[0]
  )
}

function toEntry(product: MarketProduct) {
  const { prod_code, prod_name, finance_mic, hq_type_code } = withOwnMarket(product)
  return { prod_code, prod_name, finance_mic, hq_type_code }
}

/** The securities that rows name, in their order. The products are walked once, however many rows there are. */
export function matchRows(rows: ImportRow[], products: readonly MarketProduct[]) {
  // Each row's code gets an entry, if only an empty one, so the lookup below cannot miss.
  const byCode = new Map(rows.map(({ prod_code }) => [prod_code, [] as MarketProduct[]]))
  for (const product of products) byCode.get(product.prod_code)?.push(product)
  return rows.flatMap((row) => {
    const match = choose(byCode.get(row.prod_code)!, row)
    return match ? toEntry(match) : []
  })
}
