import { getCurrStockOptional } from '@/app_shell/utils/securities'
import { zuf } from '@/app_shell/zuf'
import type { QuoteTableCell } from '@/components/common/table/quoteTable'
import { headerOf } from '@/components/quotes/live_table/columns'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { isOutrun, type Pushed } from '@/dictionaries/time/order'
import { figureCells, quoteFields, sideColumns } from './columns'

/** An option that knows its row: where its quotes go is not read from its code. */
export interface OptionRow extends ListedSecurity {
  write: (quote?: SnapshotRecord, isAnswer?: boolean) => void
}

const codeCell = (option: StockCodeKey): QuoteTableCell => ({
  content: option.prod_code,
  // Read while the table is painted, which so follows the watch list.
  get class() {
    return getCurrStockOptional(option) ? 'code-color' : undefined
  },
})

/** The table of the calls, or of the puts as its mirror image, still without quotes. */
export function sideOf(codes: StockCodeKey[], isMirrored = false) {
  const inOrder = <T>(cells: T[]) => (isMirrored ? cells.reverse() : cells)
  const body: QuoteTableCell[][] = []
  const rows = codes.map((option, index): OptionRow => {
    const code = codeCell(option)
    let pushed: Pushed | undefined
    function write(quote?: SnapshotRecord, isAnswer = false) {
      if (isAnswer && quote && isOutrun(quote, pushed)) return
      if (!isAnswer) pushed = quote && { quote, cameAt: Date.now() }
      body[index] = inOrder([code, ...figureCells(quote)])
    }
    return { ...option, write }
  })
  for (const row of rows) row.write()
  return { codes, rows, table: { header: inOrder(headerOf(sideColumns)), body, tableShrink: 0 } }
}

const BATCH = 100

/** Asks for the quotes of rows that need not be live, twice where they lack. Answers how many got none. */
export async function fetchInto(rows: readonly OptionRow[], isLastTry = false): Promise<number> {
  const lacking: OptionRow[] = []
  for (let from = 0; from < rows.length; from += BATCH) {
    const batch = rows.slice(from, from + BATCH)
    const quotes = await zuf.api.fin.quote
      .getReal({ en_prod_code: batch.map((row) => keyOf(row)).join(), fields: quoteFields.join() })
      .catch(() => undefined)
    for (const row of batch) {
      const quote = quotes?.[keyOf(row)]
      if (quote) row.write(quote, true)
      else lacking.push(row)
    }
  }
  return isLastTry || !lacking.length ? lacking.length : fetchInto(lacking, true)
}
