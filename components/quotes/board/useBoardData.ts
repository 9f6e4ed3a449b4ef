import { watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { debounce } from '@/app_shell/utils/timing'
import { useViewActivity } from '@/components/common/viewActivity'
import { isEqualStock } from '@/dictionaries/identity/securities'
import type { EmitBoardEvent, QuoteBoardProps } from './boardProps'
import { useBoardColumns } from './columns/useBoardColumns'
import { useBoardList } from './list/useBoardList'
import { type BoardRow, ListKind } from './params'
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

const SETTLING_TIME = 1_000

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
      if (change !== 'sorted') void columns.chooseFor(securities[0])
      selection.keepPlace(Math.min(sight.rowWindow.value.count || Infinity, securities.length))
      emit('updateProductList', securities)
    },
    reranked: (apply) => selection.follow(apply),
  })
  const sight = useBoardWindow(scroller, () => list.list.value.length)
  const { rows } = useBoardRows({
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
    updateRelateCode: () => !!props.updateRelateCode,
    selected: (selected) => emit('changeSelectedStock', selected),
    compared: (pair) => emit('compareStockChange', pair),
  })

  const start = () => void list.load()
  const startLater = debounce(start, SETTLING_TIME)
  /** Hosts may write their lists of codes anew with every change of theirs. */
  const codes = () => {
    const { blockCode } = props.params
    return Array.isArray(blockCode) && typeof blockCode[0] === 'string'
      ? blockCode.join()
      : blockCode
  }
  watch([() => props.params.type, codes, () => props.params.blockId], ([, wanted]) => {
    list.clear()
    if (wanted?.length && props.isDebounceSort) startLater()
    else start()
  })
  start()
  watch([() => props.params.sortFieldName, () => props.params.sortType], ([field]) => {
    if (field) start()
  })

  watch(
    () => useCommonStore().networkStatus,
    (status) => {
      if (status === 'ONLINE' && list.state.value === 'failed') start()
    },
  )

  /** A watch list changes under the user's hands. */
  watch(
    () => {
      const { type, blockCode } = props.params
      const key = type === ListKind.WatchList ? String(blockCode) : ''
      return [key, useOptionalsStore().data[key]?.items] as const
    },
    ([key, items], [keyBefore]) => {
      if (items && key === keyBefore) void list.reload()
    },
  )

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

  return { columns, list, sight, rows, selection }
}

export type BoardData = ReturnType<typeof useBoardData>
