/*
 * Fills in the snapshot fields that a record leaves to be worked out from its other fields, its
 * business groups or companion records. A table pairs a test on the category with a function that
 * returns just the fields it adds, and withDerivedFields runs each entry whose test passes. Every
 * function gets the original record, never what another one derived. The results are merged over a
 * copy, later entries last, so a field returned as undefined still hides the record's own value.
 */
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { NO_TEXT } from '@/dictionaries/format/fields'
import { formatValueByPlaces, handleDataPrecision } from '@/dictionaries/format/numbers'
import { handlePxChange } from '@/dictionaries/format/validity'
import { marketCodeOf } from '@/dictionaries/identity/category'
import {
  Category,
  isExchangeFund,
  isFx,
  quotedBothWays,
  spotFx,
} from '@/dictionaries/market/productClasses'
import { isFigure } from '@/dictionaries/market/values'
import { movement, pointsOf } from '../fx/points'
import { categoryOf, priceDecimals } from '../security'
import type { Companions } from './companions'

/** A record of which any field may be missing, or be written already. */
type Quote = Readonly<Record<string, unknown>>
type Derive = (quote: Quote, security: StockCodeKey, companions: Companions) => Quote

interface Derivation {
  of: (category: number) => boolean
  derive: Derive
}

const only =
  (...categories: number[]) =>
  (category: number) =>
    categories.includes(category)

/**
 * Groups are looked up by business number. An absent companion, an absent list and a null entry
 * all end as an empty record, so callers can destructure the result without a check.
 */
const groupOf = ({ business_data_grp }: Quote = {}, business: number): Quote =>
  (business_data_grp as Quote[] | undefined)?.[business] ?? {}

const isSwap = (security: StockCodeKey) =>
  categoryOf(security) === Category.FxSwap || marketCodeOf(security) === 'AUCFES.GWRX'

/** Swaps are quoted in points already. */
const unitOf = (security: StockCodeKey, decimals: number) =>
  isSwap(security) ? 1 : pointsOf(decimals)

/**
 * The decimals are those of the best quote, not of the security's own record. With 4 decimals,
 * 7.123 and 7.1245 differ by 0.0015, which makes 15 points; a swap at 20.5 and 21 keeps its plain
 * 0.5.
 */
const spread: Derive = (_, security, { best }) => {
  const { last_px: bid } = groupOf(best, 2)
  const { last_px: offer } = groupOf(best, 3)
  if (!isFigure(bid) || !isFigure(offer)) return { spread: NO_TEXT }
  const decimals = priceDecimals(security, best)
  const points = (offer - bid) * unitOf(security, decimals)
  return { spread: String(handleDataPrecision(points, decimals) || NO_TEXT) }
}

const parity: Derive = (_, __, companions) => ({ median_price: companions.parity?.last_px })

/**
 * From 7.1 to 7.1025 at 4 decimals gives "25". A swap has the factor 1 and keeps its decimals:
 * from 21 to 20.5 gives "-0.50".
 */
const changeInPoints: Derive = (quote, security) => {
  const { last_px, business_final_px } = quote
  if (!isFigure(last_px) || !isFigure(business_final_px)) return { px_change: NO_TEXT }
  const decimals = priceDecimals(security, quote as Partial<SnapshotRecord>)
  const points = movement(last_px, business_final_px, decimals, unitOf(security, decimals))
  return {
    px_change: isSwap(security) ? formatValueByPlaces(points.toFixed(decimals)) : String(points),
  }
}

/**
 * The same business numbers from which the spread takes its bid and offer.
 */
const sides = { buy: 2, sell: 3 } as const
const sidePrices = ['last_px', 'open_px', 'high_px', 'low_px', 'business_final_px'] as const

/** International currencies have no trades, but a price to buy at and one to sell at. */
const bothSides: Derive = (quote) => {
  const derived: Record<string, unknown> = {
    trade_status: 'TRADE',
    px_change_rate_buy: quote.px_change_rate,
  }
  // Makes names such as last_px_buy, from group 2, and high_px_sell, from group 3. A group that is
  // missing still writes its keys, with undefined.
  for (const [side, business] of Object.entries(sides))
    for (const field of sidePrices) derived[`${field}_${side}`] = groupOf(quote, business)[field]
  return derived
}

/**
 * Only codes ending in ETF use the record's iopv; the other funds show debt_fund_value under that
 * same name, even if an iopv was sent. Shenzhen's 301.5 becomes 3.015. A net value of 2 and a
 * price of 2.1 give a premium of 5, in percent; a net value of zero gives none, as it would be the
 * divisor.
 */
const netValue: Derive = (quote, security) => {
  const marketCode = marketCodeOf(security)
  const sent = marketCode.endsWith('ETF') ? quote.iopv : quote.debt_fund_value
  if (!isFigure(sent)) return { iopv: undefined }
  // Shenzhen counts the net value for a hundred shares.
  const iopv = marketCode.startsWith('XSHE') ? sent / 100 : sent
  const { last_px } = quote
  return { iopv, premium: iopv && isFigure(last_px) ? ((last_px - iopv) / iopv) * 100 : undefined }
}

/**
 * 3000 members with 1200 up and 1500 down leave "300". If one count is missing nothing is added,
 * and the record's own flat_count stands.
 */
const unchangedMembers: Derive = ({ member_count, rise_count, fall_count }) =>
  isFigure(member_count) && isFigure(rise_count) && isFigure(fall_count)
    ? { flat_count: String(member_count - rise_count - fall_count) }
    : {}

/** A repo's record has its rate in one business, the weighted average in another. */
const repoRate: Derive = (quote) => {
  // Group 1 is laid over the record, so its prices win and the record's serve where it has none.
  // From 2.1 to 2.15 is 5BP; rounding to 4 places removes the floating-point remainder of the
  // subtraction.
  const rate = groupOf(quote, 1)
  const { last_px, business_final_px } = { ...quote, ...rate }
  const change =
    isFigure(last_px) && isFigure(business_final_px)
      ? `${handleDataPrecision((last_px - business_final_px) * 100, 4)}BP`
      : NO_TEXT
  return { ...rate, wavg_px: groupOf(quote, 2).last_px, px_change: change }
}

/**
 * handlePxChange is called for what it writes into the object it is given, so the object must be
 * complete before the call and spread after it.
 */
const forwardSettlement: Derive = ({ last_px, business_final_px }, security, { settlement }) => {
  const derived: Partial<SnapshotRecord> = { last_px: Number(last_px), business_final_px }
  handlePxChange(derived)
  // Only standard forwards are settled: for the others the companion is their own record.
  const isSettled = security.prod_code.endsWith('.T')
  return { ...derived, settlement: isSettled ? settlement?.last_px : undefined }
}

/**
 * A balance of 0 counts as missing too, and gives way to the amount.
 */
const indexTurnover: Derive = ({ business_balance, business_amount }) => ({
  business_balance: business_balance || business_amount,
})

/** What a record leaves to the reader, by category. */
const derivations: readonly Derivation[] = [
  { of: only(...quotedBothWays), derive: spread },
  { of: only(...spotFx), derive: parity },
  { of: (category) => isFx(category) && category !== Category.RmbIndex, derive: changeInPoints },
  { of: only(Category.GlobalFx), derive: bothSides },
  { of: isExchangeFund, derive: netValue },
  {
    of: only(
      Category.HomeIndex,
      Category.PlateIndex,
      Category.InHouseIndex,
      Category.CsiDayEndIndex,
      Category.CsiIndex,
    ),
    derive: unchangedMembers,
  },
  { of: only(Category.BondIndex), derive: indexTurnover },
  { of: only(Category.InterbankRepo), derive: repoRate },
  { of: only(Category.BondForward), derive: forwardSettlement },
]

export function withDerivedFields(
  record: SnapshotRecord,
  security: StockCodeKey,
  companions: Companions,
): SnapshotRecord {
  const category = categoryOf(security)
  const added = derivations
    .filter(({ of }) => of(category))
    .map(({ derive }) => derive(record, security, companions))
  return Object.assign({}, record, ...added) as SnapshotRecord
}
