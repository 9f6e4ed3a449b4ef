import type { QuoteTableCell } from '@/components/common/table/quoteTable'

export const priceTypes = ['现汇买入价', '现汇卖出价', '现钞买入价', '现钞卖出价', '折算价'].map(
  (name, index) => ({ id: index + 1, name }),
)

export interface BankRateParams {
  selectedPriceId: number
  /** "YYYY-MM-DD" */
  timeDate: string
}

const NO_RATE = '- -'

/** The cells of a currency down the banks. Where its prices differ, the highest and the lowest are marked. */
function cellsOf(prices: readonly unknown[]): QuoteTableCell[] {
  const quoted = prices.map(Number).filter(Boolean)
  const [lowest, highest] = [Math.min(...quoted), Math.max(...quoted)]
  const marks = lowest < highest ? { [lowest]: 'lowest', [highest]: 'highest' } : {}
  return prices.map((price) =>
    Number(price) ? { content: price, class: marks[Number(price)] } : { content: NO_RATE },
  )
}

/** A row for each bank: its name from the first column, then its prices as they came. */
export function bodyOf(
  [bank = '', ...currencies]: readonly string[],
  rows: readonly Record<string, unknown>[],
): QuoteTableCell[][] {
  const columns = currencies.map((currency) => cellsOf(rows.map((row) => row[currency])))
  return rows.map((row, index) => [
    { content: row[bank] },
    ...columns.map((cells) => cells[index]!),
  ])
}

const [NARROWEST, WIDEST] = [110, 180]

export const columnWidth = (matrixWidth: number, currencies: number) =>
  Math.min(WIDEST, Math.max(NARROWEST, Math.floor(matrixWidth / currencies)))
