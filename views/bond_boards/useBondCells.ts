/*
 * Joins the columns of a board with live quotes. The columns become live columns, which feed both
 * the header and the cells, and only rows in sight are handed to the live cells. A table asks
 * cellOf with a row and its place in the list, and the row object itself leads to its live cells.
 */
import { computed } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { toLiveColumn } from '@/components/bond/boardColumns'
import { bondKeyOf } from '@/components/bond/codes'
import { host } from '@/components/common/host'
import type { QuoteTableCell } from '@/components/common/table/quoteTable'
import { headerOf } from '@/components/quotes/live_table/columns'
import { useLiveCells } from '@/components/quotes/live_table/useLiveCells'
import type { BondBoardColumn } from '@/dictionaries/fields/bondBoardColumns'
import { NO_TEXT } from '@/dictionaries/format/fields'
import { keyOf } from '@/dictionaries/identity/securities'
import type { BondBoardRow } from './bonds'

const placeholder: QuoteTableCell = { content: NO_TEXT }

/** The header of a board, and live cells for its rows in sight: no other row costs anything. */
export function useBondCells(
  columns: readonly BondBoardColumn[],
  rowsInSight: () => readonly BondBoardRow[],
  onWritten: () => void,
) {
  const common = useCommonStore()
  const isLocked = ({ needs }: BondBoardColumn) => !!needs && !common[needs]

  const liveColumns = computed(() =>
    columns.map((column, index) => {
      // The code column shows the bond's plain number, not the code of its record.
      const field = column.id === 'prod_code' ? 'number' : column.field
      const live = toLiveColumn({ ...column, field }, index)
      // A locked column keeps its place, but never gives a value.
      return isLocked(column) ? { ...live, value: () => undefined } : live
    }),
  )

  const header = computed(() => {
    const title = `无权限访问此数据，如需授权请联系${host.customerServicePhone}`
    return headerOf(liveColumns.value).map((shown, index) => {
      const column = columns[index]!
      return {
        ...shown,
        canSort: column.canSort,
        ...(isLocked(column) && { isLocked: true, title }),
      }
    })
  })

  const needsMarket = columns.some(({ isBasedOnMarket }) => isBasedOnMarket)
  const { body, quoteOf } = useLiveCells({
    rows: rowsInSight,
    columns: () => liveColumns.value,
    ownCode: keyOf,
    // Columns based on the market need the quote under the bond's own key besides that of the
    // board's record.
    moreCodes: (row) => (needsMarket ? [bondKeyOf(row)] : []),
    onWritten,
  })
  // Rows are found by identity, so a copy of a row has no cells.
  const indices = computed(() => new Map(rowsInSight().map((row, index) => [row, index])))

  function cellOf(row: BondBoardRow | undefined, index: number, column: number) {
    // A row out of sight gets index -1, hence no cells and the placeholder.
    const cells = row && body.value[indices.value.get(row) ?? -1]
    if (!cells) return placeholder
    // Column 0 counts the rows from 1 and ignores its live cell.
    return column ? cells[column] : { content: index + 1 }
  }

  return { header, cellOf, quoteOf }
}
