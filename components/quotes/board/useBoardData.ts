import { computed, watch } from 'vue'
import { useViewActivity } from '@/components/common/viewActivity'
import { isEqualStock } from '@/dictionaries/identity/securities'
import type { EmitBoardEvent, QuoteBoardProps } from './boardProps'
import { useBoardColumns } from './columns/useBoardColumns'
import { useBoardList } from './list/useBoardList'
import { useListChanges } from './list/useListChanges'
import { type BoardColumn, type BoardRow, ListKind } from './params'
import { useBoardRows } from './rows/useBoardRows'
import { useBoardSelection } from './useBoardSelection'
import { useBoardWindow } from './useBoardWindow'

export interface BoardDataOptions {
  props: Readonly<QuoteBoardProps>
  emit: EmitBoardEvent
  /** Names the board among those whose list another screen may ask for. */
  quoteId: string
  scroller: () => HTMLElement | null
  /** Draws rows whose values have changed. */
  repaint: (rows: Iterable<BoardRow>) => void
}

/** Everything that a board shows: its columns, its list, the rows in sight with their quotes, and the selected one. */
export function useBoardData({ props, emit, quoteId, scroller, repaint }: BoardDataOptions) {
  const params = () => props.params
  const view = useViewActivity()
  const active = () => view.isActive

  const columns = useBoardColumns({
    params,
    canEditField: () => !!props.canEditField,
    customFields: () => props.customFields ?? [],
    selectedCustomFields: () => props.selectedCustomFields ?? [],
  })
  const idsOf = (shown: readonly BoardColumn[]) => shown.map(({ id }) => id).join()
  // Where a list of another kind would begin in the middle, its prices were out of sight.
  watch([columns.category, columns.columns], ([kind, shown], [kindBefore, before]) => {
    if (kind !== kindBefore && idsOf(shown) !== idsOf(before)) scroller()?.scrollTo({ left: 0 })
  })
  const list = useBoardList({
    params,
    columns: () => columns.columns.value,
    rowWindow: () => sight.rowWindow.value,
    active,
    canSort: () => !!props.canSort,
    refreshTime: () => props.refreshTime ?? 0,
    customSort: ({ id }) =>
      props.customSortFields?.includes(id) ? props.customSortFunc : undefined,
    replaced(securities, change) {
      if (change !== 'edited') sight.first.value = 0
      if (change !== 'sorted') void columns.chooseFor(securities)
      if (change === 'new') selection.restart()
      holdSelection()
      emit('updateProductList', securities)
    },
    reranked: (apply) => selection.follow(apply),
  })
  const sight = useBoardWindow(scroller, () => list.list.value.length)
  const { rows, isRefused } = useBoardRows({
    params,
    listed() {
      const { first, count } = sight.rowWindow.value
      return list.list.value.slice(first, first + count)
    },
    columns: () => columns.columns.value,
    externalDataField: () => props.externalDataField ?? [],
    active,
    changed: repaint,
  })
  const selection = useBoardSelection({
    quoteId,
    params,
    rows: () => rows.value,
    // What a hidden view still selects is not what the user looks at.
    updateRelateCode: () => !!props.updateRelateCode && active(),
    selected: (selected) => emit('changeSelectedStock', selected),
    compared: (pair) => emit('compareStockChange', pair),
  })

  function holdSelection() {
    const { count, total } = sight.rowWindow.value
    selection.holdLine(Math.min(count || Infinity, total))
  }
  watch(() => sight.rowWindow.value.count, holdSelection)

  useListChanges(props, list)

  watch(
    () => props.customData,
    (data) => {
      const row = data && rows.value.find((each) => isEqualStock(each, data))
      if (!row) return
      row.custom = data.custom
      repaint([row])
    },
    { deep: true },
  )
  watch(rows, (now) => emit('updatePageData', now))

  /** A watch list as the user keeps it: the lines of a ranking are not those of the list. */
  const isInOwnOrder = () => props.params.type === ListKind.WatchList && !list.sort.value

  /** The user keeps the rows of a watch list in order, also those that they may not see the quotes of. */
  const isLocked = computed(() => isRefused.value && props.params.type !== ListKind.WatchList)

  return { columns, list, sight, rows, selection, isInOwnOrder, isLocked }
}

export type BoardData = ReturnType<typeof useBoardData>
