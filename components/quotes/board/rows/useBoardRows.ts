/*
 * Turns the listed securities in sight into rows and keeps them filled from several live sources.
 * The row's own quotes, those of a compared security, the added columns and the moving averages
 * all write into the same row objects and then call changed. Without columns there are no rows, so
 * nothing is subscribed.
 */
import { computed, watch } from 'vue'
import { keyOfListed, type ListedSecurity } from '../../shared/listedSecurity'
import { useListedRows } from '../../shared/useListedRows'
import { useLiveRows } from '../../shared/useLiveRows'
import type { BoardColumn, BoardRow, QuoteBoardParams } from '../params'
import { useMovingAverages } from './movingAverages'
import { rowWriters, toBoardRow } from './rowValues'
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

/** The rows in sight, and what quotes say of them. A row that stays in sight keeps its values. */
export function useBoardRows(options: BoardRowsOptions) {
  const { params, listed, columns, active, changed } = options
  const prefix = () => params().comparePrefix ?? ''

  const { rows, subscribed } = useListedRows(
    () => (columns().length ? listed() : []),
    (security) => toBoardRow(security, prefix()),
  )

  // Computed, so that the writers are made anew for other columns or parameters and not for each
  // quote.
  const written = computed(() => rowWriters(params(), columns(), options.externalDataField()))

  const followMeans = useMovingAverages({ rows: () => subscribed.value, changed })

  const own = useLiveRows<BoardRow>({
    rows: () => subscribed.value,
    active,
    asksForRights: true,
    write(row, quote) {
      written.value.own(row, quote)
      // The writer may be called without a quote, from which no rate type could be read.
      if (quote) followMeans(row, quote)
    },
    written: changed,
  })
  // Without a prefix this gets no rows and stays idle.
  const other = useLiveRows<BoardRow>({
    rows: () => (prefix() ? subscribed.value : []),
    active,
    keyOfRow: (row) => keyOfListed(row, prefix()),
    write: (row, quote) => written.value.other(row, quote),
    written: changed,
  })
  useAddedColumns({ rows: () => subscribed.value, columns, active, changed })

  // Writers fill just the columns they were made for, so rows that stay in sight need their quotes
  // written again.
  watch(columns, () => {
    own.restart()
    other.restart()
  })

  return { rows, isRefused: own.isRefused }
}
