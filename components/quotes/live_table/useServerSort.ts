import { computed, type Ref } from 'vue'
import type { QuoteTableColumn, SortState } from '@/components/common/table/quoteTable'
import { headerOf, INDEX, type LiveColumn } from './columns'

/** The order that a user wants, as the requests for members take it. */
export interface TableOrder {
  sort_field_name: string
  /** 0 rises, 1 falls. */
  sort_type: 0 | 1
}

const sortFieldOf = <Row>({ sort, id, field = id }: LiveColumn<Row>) =>
  sort === true ? field : sort || undefined

/** Turns clicks on a header into the order that the host asks its server for. Nothing stands for the server's own. */
export function useServerSort<Row>(
  columns: () => readonly LiveColumn<Row>[],
  order: Ref<TableOrder | undefined>,
  report: (sort: { sort_mode: string; sort_field: string }) => void,
) {
  const header = computed(() =>
    headerOf(columns()).map((column): QuoteTableColumn =>
      column.id === INDEX && order.value ? { ...column, name: '恢复', canRecover: true } : column,
    ),
  )

  const sortConfig = computed<SortState>(() => {
    const { sort_field_name: field, sort_type } = order.value ?? {}
    const sorted = field && columns().find((column) => sortFieldOf(column) === field)
    return sorted
      ? { id: sorted.id, direction: sort_type ? 'down' : 'up' }
      : { id: '', direction: '' }
  })

  function sort({ index, type }: { index: number; type: string }) {
    const column = columns()[index]!
    const sort_field_name = sortFieldOf(column)
    const isDown = type === 'down'
    order.value = sort_field_name ? { sort_field_name, sort_type: isDown ? 1 : 0 } : undefined
    report({ sort_mode: isDown ? '逆排序' : '正排序', sort_field: column.name })
  }

  return { header, sortConfig, sort }
}
