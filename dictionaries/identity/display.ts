import type { StockCodeKey } from '@/contract/security'
import { Category, interbankFx } from '../market/productClasses'
import { findStockCategory, marketCodeOf } from './category'

const fx = ['.FX', '.T', '.Q', '.CPR', '.I']
const gold = ['.T', '.Q', '.B']
const bond = [/^CN/, '.T', '.Q']

/** What the screens leave out of a code: the first occurrence of each text, in this order. */
const hiddenByCategory: Readonly<Record<number, readonly (string | RegExp)[]>> = {
  ...Object.fromEntries(interbankFx.map((category) => [category, fx])),
  [Category.GlobalFx]: ['.ZIVE'],
  [Category.InterbankBond]: bond,
  [Category.BondForward]: bond,
  [Category.Gold]: gold,
  [Category.GoldForward]: gold,
}

/** What is hidden of securities whose type is not known yet. */
const hiddenByMarket: Readonly<Record<string, readonly (string | RegExp)[]>> = {
  FXCFES: fx,
  BONDCFES: [/^CN/, '.T'],
}

type Identity = Partial<StockCodeKey>

/** The code as the screens write it. */
export function formatProdCode(security: Identity): string {
  const { prod_code = '', finance_mic = '', hq_type_code } = security
  const hidden = hq_type_code
    ? hiddenByCategory[findStockCategory(marketCodeOf(security))]
    : hiddenByMarket[finance_mic]
  return (hidden ?? []).reduce<string>((code, text) => code.replace(text, ''), prod_code)
}

/** The name as the screens write it. */
export function formatProdName(security: Identity): string {
  const { prod_name = '' } = security
  const isInternationalFx = findStockCategory(marketCodeOf(security)) === Category.GlobalFx
  return isInternationalFx ? prod_name.replace('即期报价', '') : prod_name
}
