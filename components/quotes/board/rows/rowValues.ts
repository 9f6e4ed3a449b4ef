import type { SnapshotRecord } from '@/contract/security'
import { formatProdCode } from '@/dictionaries/identity/display'
import { getStockCodeKey } from '@/dictionaries/identity/securities'
import { isFigure } from '@/dictionaries/market/values'
import type { ListedSecurity } from '../../shared/listedSecurity'
import { quoteWriter, toLiveRow } from '../../shared/quoteWriter'
import type { BoardColumn, BoardRow, QuoteBoardParams } from '../params'

/** A row before any quote. */
export function toBoardRow(security: ListedSecurity, prefix = ''): BoardRow {
  const row = toLiveRow({ ...security, display_prod_code: formatProdCode(security) })
  if (prefix)
    row[`${prefix}display_prod_code`] = getStockCodeKey(security, prefix).display_prod_code
  return row
}

const BOND_INDICES = 5001

/** Bond indices name the turnover of their members, having none of their own; their last close is their last deal. */
function ofBondIndex(quote: SnapshotRecord): SnapshotRecord {
  const { business_amount, business_balance = business_amount } = quote
  const preclose_px = isFigure(quote.preclose_px) ? quote.preclose_px : quote.business_final_px
  return { ...quote, business_balance, preclose_px: preclose_px as number | undefined }
}

/** What writes the quotes of a row's own security into it, and those of its second one. */
export function rowWriters(
  { comparePrefix = '', category }: QuoteBoardParams,
  columns: readonly BoardColumn[],
  externalDataField: readonly string[] = [],
) {
  const quoted = columns.filter(({ id }) => !externalDataField.includes(id))
  const isOther = ({ id }: BoardColumn) => comparePrefix !== '' && id.startsWith(comparePrefix)
  const write = quoteWriter(quoted.filter((column) => !isOther(column)))
  const own: typeof write =
    category === BOND_INDICES ? (row, quote) => write(row, quote && ofBondIndex(quote)) : write
  return { own, other: quoteWriter(quoted.filter(isOther), comparePrefix) }
}
