import type {
  MarketDetailData,
  MarketDetails,
  MarketSummaries,
  MarketProduct,
} from '@/contract/services/fin'
import { groupBy } from '@/dictionaries/groupBy'
import { isFromMarket, rootOf } from '@/dictionaries/market/tableMarkets'
import { once } from '@/dictionaries/once'

/** A market's table as a page holds it. Its indexes are made for the first who looks something up. */
interface MarketTable extends MarketDetailData {
  products: MarketProduct[]
  byType: () => Map<string, MarketProduct[]>
  byCode: () => Map<string, MarketProduct>
}

const summaries: MarketSummaries = {}
const tables = new Map<string, MarketTable>()
let all: MarketProduct[] | undefined

/** The first of two equal codes counts, as it does in the list. */
function indexByCode(products: readonly MarketProduct[]) {
  const byCode = new Map<string, MarketProduct>()
  for (const product of products)
    if (!byCode.has(product.prod_code)) byCode.set(product.prod_code, product)
  return byCode
}

export const mergeSummaries = (loaded: MarketSummaries) => void Object.assign(summaries, loaded)

/** A market that came without securities keeps what it had. */
export function mergeDetails(loaded: MarketDetails) {
  for (const [market, detail] of Object.entries(loaded)) {
    const { products } = detail
    if (!products) continue
    const byType = once(() => groupBy(products, ({ hq_type_code }) => hq_type_code))
    const byCode = once(() => indexByCode(products))
    tables.set(market, { ...detail, products, byType, byCode })
  }
  all = undefined
}

export const allSummaries = () => summaries
/** What is true of all securities of a market code. */
export const summaryOf = (code: string) => summaries[rootOf(code)]?.type_grp[code]
export const tableOf = (market: string) => tables.get(market)
export const tableNames = () => [...tables.keys()]

/** Every security of every market, market by market. */
export const allProducts = () => (all ??= [...tables.values()].flatMap(({ products }) => products))

/** The securities of a market or, with a market code, of one of its types. */
export function productsOf(key: string): MarketProduct[] {
  const whole = tables.get(key)
  if (whole) return whole.products
  const dot = key.indexOf('.')
  return (
    (dot > 0 &&
      tables
        .get(key.slice(0, dot))
        ?.byType()
        .get(key.slice(dot + 1))) ||
    []
  )
}

/** A security by its code and market; the bond market is kept in parts. */
export function findProduct(code: string, market: string): MarketProduct | undefined {
  const found = tables.get(market)?.byCode().get(code)
  if (found) return found
  for (const [name, table] of tables) {
    const product = isFromMarket(name, market) && table.byCode().get(code)
    if (product) return product
  }
}
