import type { StockCodeKey } from '@/contract/security'
import { isFigure } from '@/dictionaries/market/values'
import { Calculation } from '@/dictionaries/series/spread'

const varietyOf = (code: string) => /^\D*/.exec(code)![0]

/** The months of a leg's variety among the products of its kind: neither their index nor the main contract. */
export const contractsOf = <Product extends Pick<StockCodeKey, 'prod_code'>>(
  leg: Pick<StockCodeKey, 'prod_code'>,
  products: readonly Product[],
) =>
  products.filter(
    ({ prod_code }) =>
      varietyOf(prod_code) === varietyOf(leg.prod_code) && !/(000|888)$/.test(prod_code),
  )

/** Nothing without both prices, or for a ratio against 0. */
export function cellValue(calculateType: number, long: unknown, short: unknown) {
  if (!isFigure(long) || !isFigure(short)) return undefined
  if (calculateType === Calculation.Difference) return long - short
  return short === 0 ? undefined : long / short
}
