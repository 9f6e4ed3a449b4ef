import type { StockCodeKey } from '@/contract/security'
import { quoteTables } from '@/market_data/rules'

/** What `productsOfMarkets` tells of a pair. */
export type Pair = StockCodeKey & {
  /** A main pair that the market does not list: it only keeps its place. */
  isMissing?: boolean
}

export const pairCodeOf = ({ prod_code }: StockCodeKey) => prod_code.split('.', 1)[0]!

/** Codes with ".X." are no quotes of their own. */
export const isQuoted = ({ prod_code }: StockCodeKey) => !prod_code.includes('.X.')

export interface CurrencyTab {
  name: string
  /** The pairs stand in an order of their own. */
  isFixed?: boolean
  pick: (pairs: readonly Pair[]) => Pair[]
}

const bases = Object.entries({
  USD: '美元',
  EUR: '欧元',
  GBP: '英镑',
  JPY: '日元',
  AUD: '澳元',
  CAD: '加元',
  CHF: '瑞郎',
  HKD: '港币',
  TWD: '台币',
})

const missing = (code: string): Pair => ({
  prod_code: `${code}.ZIVE`,
  finance_mic: 'RDNQ',
  hq_type_code: 'FSQ',
  isMissing: true,
})

const mainPairs: CurrencyTab['pick'] = (pairs) =>
  quoteTables
    .foreignExchangeField()
    .mainProdCode.map(
      (code) => pairs.findLast(({ prod_code }) => prod_code.startsWith(code)) ?? missing(code),
    )

const tabOf = (name: string, takes: (code: string) => boolean): CurrencyTab => ({
  name,
  pick: (pairs) => pairs.filter(({ prod_code }) => takes(prod_code)),
})

export const currencyTabs: CurrencyTab[] = [
  { name: '主要货币', isFixed: true, pick: mainPairs },
  ...bases.map(([base, name]) => tabOf(name, (code) => code.startsWith(base))),
  tabOf('其他', (code) => !bases.some(([base]) => code.startsWith(base))),
  tabOf('全部', () => true),
]
