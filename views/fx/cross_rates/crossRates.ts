import { Side } from '@/components/quotes/detail/fx/sides'
import type { CellRule } from '@/components/quotes/live_table/columns'
import type { MatrixCell, MatrixRow } from '@/components/quotes/live_table/matrix'
import { groupValue } from '@/components/quotes/shared/businessGroups'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { handleColor, NO_TEXT } from '@/dictionaries/format/fields'
import {
  formatNumberByPrecision,
  formatValueByPlaces,
  handleDataPrecision,
} from '@/dictionaries/format/numbers'
import { words } from '@/dictionaries/words'
import { isQuoted } from '../world/currencyTabs'

export const quoteCurrencies = words('USD EUR JPY GBP CAD AUD NZD CHF HKD CNH')
const bases = [...quoteCurrencies, 'XAU', 'XAG']

/** What the quote page calls the list. */
export const LIST_NAME = '交叉汇率'

const MIDDLE = 1

/** Prices by their numbers in the user's choice. `line` is that of the tick chart. */
export const priceTypes = [
  { name: '买价', group: Side.Buy, line: 'buyPrice' },
  { name: '卖价', group: Side.Sell, line: 'sellPrice' },
  { name: '中间价', group: MIDDLE, line: 'middlePrice' },
]

/** A cell of the matrix: its base, its quote currency, and the pair where the market lists it. */
export interface CrossRateCell {
  rowName: string
  colName: string
  security?: StockCodeKey
}

/** The yen is counted by the hundred. */
export const baseLabel = (base: string) => (base === 'JPY' ? `100${base}` : base)

export const pairLabel = (cell?: CrossRateCell) =>
  `${baseLabel(cell?.rowName ?? NO_TEXT)}/${cell?.colName ?? NO_TEXT}`

export function matrixRows(products: readonly StockCodeKey[]): MatrixRow[] {
  const byCode = new Map(products.map((product) => [product.prod_code, product]))
  return bases.map((base, index) => ({
    title: baseLabel(base),
    securities: quoteCurrencies.map((quote) => byCode.get(`${base}${quote}.ZIVE`)),
    blankAt: index,
  }))
}

export const cellAt = (rows: readonly MatrixRow[], { row, column }: MatrixCell): CrossRateCell => ({
  rowName: bases[row]!,
  colName: quoteCurrencies[column]!,
  security: rows[row]?.securities[column],
})

export const quoteCurrencyOf = ({ prod_code }: StockCodeKey) => prod_code.slice(3, 6)

/** The pairs of a base that the matrix does not show. The onshore yuan has its own market. */
export const furtherPairs = (products: readonly StockCodeKey[], base: string) =>
  products.filter(
    (pair) =>
      isQuoted(pair) &&
      pair.prod_code.startsWith(base) &&
      ![...bases, 'CNY'].includes(quoteCurrencyOf(pair)),
  )

const CLOSE = 'business_final_px'
const DECIMALS = 4

/** The middle has closed half way between the sides, whatever the server says of it. */
function closeOf(quote: SnapshotRecord | undefined, group: number) {
  if (group !== MIDDLE) return groupValue(quote, group, CLOSE)
  const [bid, offer] = [Side.Buy, Side.Sell].map((side) => groupValue(quote, side, CLOSE))
  return bid === undefined || offer === undefined ? undefined : (bid + offer) / 2
}

/** A rate with four decimals, in at most so many digits, and coloured against its close as that would be written. */
export function rateFigure(quote: SnapshotRecord | undefined, group: number, digits = Infinity) {
  const write = (rate: number) => {
    const rounded = handleDataPrecision(rate, quote?.tick_size ?? DECIMALS)
    return String(formatValueByPlaces(formatNumberByPrecision(rounded, DECIMALS), digits))
  }
  const [last, close] = [groupValue(quote, group), closeOf(quote, group)]
  if (last === undefined) return { text: NO_TEXT }
  const text = write(last)
  return {
    text,
    color: handleColor('last_px', text, { preclose_px: Number(write(close ?? last)) }),
  }
}

/** As many as a narrow cell holds: more would be cut off with "…". */
export const CELL_DIGITS = 7

export const rateRule = (group: number, digits?: number): CellRule<unknown> => ({
  value: ({ quote }) => rateFigure(quote, group, digits).text,
  color: ({ quote }) => rateFigure(quote, group, digits).color,
})
