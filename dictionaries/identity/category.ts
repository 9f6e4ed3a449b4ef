import type { StockCodeKey } from '@/contract/security'
import { marketCategories } from '../market/categories'
import { Category } from '../market/productClasses'

/** The first category that holds a market code is its category. */
const categoryByCode = new Map<string, number>()
for (const { category, marketCodes } of marketCategories) {
  for (const code of marketCodes) {
    if (!categoryByCode.has(code)) categoryByCode.set(code, category)
  }
}

/** All types of these markets are of one category, also those that came after the table: series options, steel. */
const uniformMarketOf = (marketCode: string) => /^(\w+-O|XLME)\./.exec(marketCode)?.[1] ?? ''

/**
 * The category of a market ("XSHG") or of a type in it ("XSHG.ESA.M"). Unknown ones count as Shanghai
 * shares: whoever needs to know passes a fallback of its own.
 */
export const findStockCategory = (
  marketCode: string,
  fallback: number = Category.ShanghaiShare,
): number =>
  categoryByCode.get(marketCode) ?? categoryByCode.get(uniformMarketOf(marketCode)) ?? fallback

/** The market alone where the security's type is not known. */
export const marketCodeOf = ({ finance_mic = '', hq_type_code }: Partial<StockCodeKey>) =>
  hq_type_code ? `${finance_mic}.${hq_type_code}` : finance_mic

/** "XSHG.ESA.M" → the market and the type within it, which a whole market has not. */
export function splitMarketCode(marketCode: string) {
  const [finance_mic = '', ...type] = marketCode.split('.')
  return { finance_mic, hq_type_code: type.join('.') }
}

interface FieldSet<Field> {
  category: { value: readonly number[] | string }
  fields: readonly Field[]
}

/** The fields of the first set that serves the category of a market code. */
export function findStockFields<Field>(marketCode: string, sets: readonly FieldSet<Field>[]) {
  const category = findStockCategory(marketCode)
  const serves = ({ category: { value } }: FieldSet<Field>) =>
    typeof value !== 'string' && value.includes(category)
  return sets.find(serves)?.fields ?? []
}
