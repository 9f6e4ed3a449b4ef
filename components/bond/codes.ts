import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'

export const INTERBANK = 'BONDCFES'

/** A bond by its identity or by any of its codes: "CN240011.Q", "CN240011.T.BONDCFES", "240011.IB", "019633.XSHG". */
export type AnyBondCode = string | Pick<StockCodeKey, 'prod_code' | 'finance_mic'>

/** The endings of the records that the interbank market keeps of one bond. */
const endings = { deals: 'T', quotes: 'Q', valuation: 'V', liveValuation: 'RV' } as const
export type BondRecord = keyof typeof endings

/** Each market under its name among quotes and in the data browser. */
const markets = [
  { market: INTERBANK, gil: 'IB' },
  { market: 'XSHG', gil: 'SH' },
  { market: 'XSHE', gil: 'SZ' },
  { market: 'BJSE', gil: 'BJ' },
]

function read(bond: AnyBondCode) {
  const [code = '', ...rest] = (typeof bond === 'string' ? bond : keyOf(bond)).split('.')
  const names = markets.find(({ market, gil }) => [market, gil].includes(rest.at(-1)!))
  return { number: code.replace(/^CN/, ''), ...(names ?? markets[0]!) }
}

/** "240011" */
export const bondNumberOf = (bond: AnyBondCode) => read(bond).number

/** The data browser's name for a bond: "240011.IB", "019633.SH". */
export function gilCodeOf(bond: AnyBondCode) {
  const { number, gil } = read(bond)
  return `${number}.${gil}`
}

/** "CN240011.Q.BONDCFES". An exchange keeps one record of a bond for all purposes: "019633.XSHG". */
export function bondKeyOf(bond: AnyBondCode, record: BondRecord = 'deals') {
  const { number, market } = read(bond)
  return market === INTERBANK ? `CN${number}.${endings[record]}.${market}` : `${number}.${market}`
}

/** The identity of a bond's deals or of its best quotes, under whichever of its codes it was opened. */
export function bondRecordOf(bond: StockCodeKey, record: 'deals' | 'quotes'): StockCodeKey {
  if (bond.finance_mic !== INTERBANK) return bond
  return {
    ...bond,
    prod_code: `CN${bondNumberOf(bond)}.${endings[record]}`,
    hq_type_code: record === 'deals' ? 'FBR' : 'FBCR',
  }
}

/** Units of volume in a hand, where the quote of an exchange's bond does not tell. */
export const USUAL_HAND = 100

/** The volume that goes with an interbank bond's yields counts hundredths of a yuan. */
export const YIELD_HAND = 100

/** What an interbank bond is shown as. The numbers are the business types of its deals, and are stored. */
export const Measure = { Yield: 1, NetPrice: 2 } as const
export type Measure = (typeof Measure)[keyof typeof Measure]

export const measureNames: Record<Measure, string> = { 1: '收益率', 2: '净价' }

/** The business types of the best bid and the best offer. */
export const quoteTypes: Record<Measure, readonly [bid: number, offer: number]> = {
  [Measure.Yield]: [6, 7],
  [Measure.NetPrice]: [2, 3],
}
