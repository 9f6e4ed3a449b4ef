import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '../identity/securities'
import { isHushenIndex } from '../market/codeTests'
import { IsSHSZ, IsSHSZFund } from '../market/keyTests'
import * as is from '../market/recordTests'
import { warningConditionTable } from './conditions'

/** In the order in which they are offered. */
export const warningConditionIdsByCategory = {
  convertibles: [1, 3, 5, 7, 2, 4],
  indices: [1, 3, 5, 7, 2, 4, 9, 8, 10, 11, 12, 13],
  futures: [1, 3, 5, 7, 2, 4, 21, 22, 23, 24, 25, 26],
  currencies: [1, 3, 5, 7, 10, 11, 37, 38],
  bonds: [27, 28, 29, 30, 32, 31, 33, 34, 35, 36],
  stocks: [1, 3, 5, 7, 2, 4, 6, 8, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 9],
  funds: [1, 3, 5, 7, 2, 4, 6],
}

type Category = keyof typeof warningConditionIdsByCategory

/** The first that fits decides. */
const categories: [Category, (security: StockCodeKey) => boolean][] = [
  ['convertibles', (s) => is.IsHSHZConvertibleBond_market(s) || is.IsREPOBond(s)],
  ['indices', (s) => isHushenIndex(`${s.finance_mic}.${s.hq_type_code}`)],
  ['futures', is.IsChinaFuturesV2],
  [
    'currencies',
    (s) =>
      is.IsForeignOnDemand(s) ||
      (is.IsGlobalForeignCurrencyFsq(s) && is.IsGlobalForeignCurrency(s)),
  ],
  ['bonds', (s) => is.IsDBond(s) || is.IsInterbankBond(s)],
  ['stocks', (s) => IsSHSZ(keyOf(s), s.hq_type_code) || is.IsBjNEEQ(s) || is.IsHkStock(s)],
  ['funds', IsSHSZFund],
]

/** The category of a security's alerts; none for a kind that takes no alerts. */
export const warningCategoryOf = (security: StockCodeKey) =>
  categories.find(([, fits]) => fits(security))?.[0]

/** The conditions that a security is offered; those of shares where nothing else is known. */
export const getreasonOptsList = (security?: StockCodeKey) =>
  warningConditionIdsByCategory[(security && warningCategoryOf(security)) ?? 'stocks'].map(
    (wanted) => warningConditionTable.find(({ id }) => id === wanted)!,
  )
