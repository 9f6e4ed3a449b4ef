import { debounce } from '@/app_shell/utils/timing'
import { holdFirst } from '@/components/common/rows/rowWindow'
import { getStockCodeKey } from '@/dictionaries/identity/securities'
import type { EmitBoardEvent, QuoteBoardProps } from './boardProps'
import type { BoardReport } from './params'
import type { BoardData } from './useBoardData'
import { useBoardJump } from './useBoardJump'
import { useBoardMoves } from './useBoardMoves'
import type { BoardSurface } from './useBoardSurface'
import { useMultipleShares } from './useMultipleShares'
import { useWatchListEdits } from './useWatchListEdits'

/** The entry of the row menu that opens the view of several securities. */
const MULTIPLE_SHARES = 4

/** Who hurries through the list asks for ranks where the way ends. */
const RESTING_TIME = 100

export interface BoardCommandOptions {
  props: Readonly<QuoteBoardProps>
  emit: EmitBoardEvent
  quoteId: string
  data: BoardData
  surface: BoardSurface
}

/** What the user can do in a board, and its host by name. */
export function useBoardCommands({ props, emit, quoteId, data, surface }: BoardCommandOptions) {
  const { columns, list, sight, rows, selection } = data
  const params = () => props.params
  const report = (event: BoardReport) => emit('handleBuryPoint', event)

  const jump = useBoardJump({
    quoteId,
    params,
    list: () => list.list.value,
    canDblclickJump: () => !!props.canDblclickJump,
    jumping: (code) => emit('tableDblclick', code),
    report,
  })
  const showMultipleShares = useMultipleShares({
    name: () => props.params.name,
    items: jump.getCurrProductList,
    report,
  })
  const { remove, moveTop, moveBottom } = useWatchListEdits({
    params,
    rows: () => rows.value,
    place: selection.place,
    showEnd: (end) => (sight.first.value = end === 'top' ? 0 : sight.rowWindow.value.total),
    report,
  })

  function compareSelected({ ctrlKey, metaKey }: KeyboardEvent) {
    const row = selection.row.value
    const isOffered = props.rightMenuIds?.includes(MULTIPLE_SHARES)
    if (row && isOffered && (ctrlKey || metaKey)) showMultipleShares(getStockCodeKey(row))
  }

  const moves = useBoardMoves({
    rowWindow: () => sight.rowWindow.value,
    first: sight.first,
    place: selection.place,
    loops: () => !!props.canLoopScroll,
    moved: debounce(list.refresh, RESTING_TIME),
    keys: {
      home: ({ shiftKey }) => shiftKey && moveTop(),
      end: ({ shiftKey }) => shiftKey && moveBottom(),
      delete: remove,
      m: compareSelected,
    },
  })

  async function sortByField(id: string) {
    if (!props.canSort) return
    const sorting = list.sortBy(id)
    report({
      eventName: 'sort',
      sort_mode: list.sort.value?.direction ? '逆排序' : '正排序',
      sort_field: columns.columns.value.find((column) => column.id === id)?.name,
      tab_name: props.params.name,
    })
    const order = await sorting
    if (order) emit('updateSortField', { sortFieldName: order.id, sortType: order.direction })
  }

  return {
    ...moves,
    sortByField,

    press(event: MouseEvent) {
      const found = surface.find(event)
      if (found) selection.select(found.place)
    },
    /** In a row that compares two securities, the column says which one is meant. */
    open(event: MouseEvent) {
      const found = surface.find(event)
      const row = found && rows.value[found.place]
      if (!row) return
      const { comparePrefix = '' } = props.params
      const isOther = columns.columns.value[found.column]?.id.startsWith(comparePrefix)
      void jump.open(row, isOther ? comparePrefix : '')
    },

    forHost: {
      handleDblclick: jump.handleDblclick,

      /** Selects an entry of the list and brings it into sight. */
      changeSelected(index: number) {
        if (index < 0) return
        sight.first.value = holdFirst({ ...sight.rowWindow.value, first: index })
        selection.select(index - sight.first.value)
      },

      /** Opens the quote page for the selected row, with a chart of this kind. */
      openCurrentSelectedDetail({ trendOrKline }: { trendOrKline: string }) {
        const row = selection.row.value
        if (row && !props.params.comparePrefix) void jump.open(row, '', trendOrKline)
      },
    },
  }
}
