import { computed, shallowRef, watch } from 'vue'
import { paintSchedule } from '@/components/common/table/paintSchedule'
import type { SnapshotRecord } from '@/contract/security'
import { formatProdCode } from '@/dictionaries/identity/display'
import { getStockCodeKey, keyOf } from '@/dictionaries/identity/securities'
import { isFigure } from '@/dictionaries/market/values'
import { keyOfListed, type ListedSecurity } from '../../shared/listedSecurity'
import { quoteWriter, toLiveRow } from '../../shared/quoteWriter'
import { useLiveRows } from '../../shared/useLiveRows'
import type { BoardColumn, BoardRow, QuoteBoardParams } from '../params'
import { useMovingAverages } from './movingAverages'
import { useAddedColumns } from './useAddedColumns'

export interface BoardRowsOptions {
  params: () => QuoteBoardParams
  /** The part of the list that is in sight. */
  listed: () => readonly ListedSecurity[]
  columns: () => readonly BoardColumn[]
  /** Columns that the list itself fills. */
  externalDataField: () => readonly string[]
  active: () => boolean
  changed: (rows: Iterable<BoardRow>) => void
}

const BOND_INDICES = 5001

/** They have no turnover of their own, but name that of their members; their last close is their last deal. */
function ofBondIndex(quote: SnapshotRecord): SnapshotRecord {
  const { business_amount, business_balance = business_amount } = quote
  const preclose_px = isFigure(quote.preclose_px) ? quote.preclose_px : quote.business_final_px
  return { ...quote, business_balance, preclose_px: preclose_px as number | undefined }
}

/** The rows in sight, and what quotes say of them. A row that stays in sight keeps its values. */
export function useBoardRows(options: BoardRowsOptions) {
  const { params, listed, columns, active, changed } = options
  const prefix = () => params().comparePrefix ?? ''

  function toRow(security: ListedSecurity): BoardRow {
    const row = toLiveRow({ ...security, display_prod_code: formatProdCode(security) })
    const letters = prefix()
    if (letters)
      row[`${letters}display_prod_code`] = getStockCodeKey(security, letters).display_prod_code
    return row
  }

  const rows = computed<readonly BoardRow[]>((before = []) => {
    const known = new Map(before.map((row) => [keyOf(row), row]))
    return columns().length ? listed().map((each) => known.get(keyOf(each)) ?? toRow(each)) : []
  })

  /** Who hurries through a list subscribes only now and then on the way. */
  const subscribed = shallowRef<readonly BoardRow[]>([])
  const subscribing = paintSchedule(() => (subscribed.value = rows.value))
  watch(rows, subscribing.request, { immediate: true })

  const written = computed(() => {
    const own = columns().filter(({ id }) => !options.externalDataField().includes(id))
    const letters = prefix()
    const isOther = ({ id }: BoardColumn) => letters !== '' && id.startsWith(letters)
    return {
      own: quoteWriter(own.filter((column) => !isOther(column))),
      other: quoteWriter(own.filter(isOther), letters),
    }
  })

  const followMeans = useMovingAverages({ rows: () => subscribed.value, changed })

  const own = useLiveRows<BoardRow>({
    rows: () => subscribed.value,
    active,
    write(row, quote) {
      const isIndex = params().category === BOND_INDICES
      written.value.own(row, isIndex ? ofBondIndex(quote) : quote)
      followMeans(row, quote)
    },
    written: changed,
  })
  const other = useLiveRows<BoardRow>({
    rows: () => (prefix() ? subscribed.value : []),
    active,
    keyOfRow: (row) => keyOfListed(row, prefix()),
    write: (row, quote) => written.value.other(row, quote),
    written: changed,
  })
  useAddedColumns({ rows: () => subscribed.value, columns, active, changed })

  watch(columns, () => {
    own.restart()
    other.restart()
  })

  return { rows }
}
