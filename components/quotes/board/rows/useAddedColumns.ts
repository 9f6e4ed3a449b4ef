import type { BoardSubscription } from '@/dictionaries/fields/boardColumns'
import { isGiven } from '@/dictionaries/market/values'
import { useLiveRows } from '../../shared/useLiveRows'
import type { BoardColumn, BoardRow } from '../params'

export interface AddedColumnOptions {
  rows: () => readonly BoardRow[]
  columns: () => readonly BoardColumn[]
  active: () => boolean
  changed: (rows: Iterable<BoardRow>) => void
}

/** What fills columns that quotes know nothing of, with the values that it brings beside them. */
const subscriptions: Readonly<Record<BoardSubscription, readonly string[]>> = {
  subscribe_premium_rate: [],
  subscribe_prepost: ['prev_preclose_px'],
  subscribe_cross_market: [],
  subscribe_basic_panel: [],
}

/** Subscribes premium rates, early and late trades, links between markets and fundamentals, if a column shows them. */
export function useAddedColumns({ rows, columns, active, changed }: AddedColumnOptions) {
  for (const [name, besides] of Object.entries(subscriptions)) {
    const funcid = name as BoardSubscription
    const filled = () => columns().filter((column) => column.funcid === funcid)

    useLiveRows<BoardRow>({
      rows: () => (filled().length ? rows() : []),
      active,
      funcid,
      premium_query_type: () => filled().map(({ params }) => params?.premium_rate_type ?? 1),
      write(row, values) {
        for (const id of [...filled().map((column) => column.id), ...besides]) {
          const value = values?.[id]
          if (isGiven(value)) row[id] = value
        }
      },
      written: changed,
    })
  }
}
