/*
 * Joins the board's data, its surface and the host's properties into the handlers for mouse, keys,
 * menu, dragging and host calls. A mouse event is first resolved to a line or a row, and a key
 * acts on the selected row; both then reach the same functions for jumping, moving and menu items.
 * Selection and window position live in the shared board data, and what the user did is reported
 * to the host as an event.
 */
import { debounce } from '@/app_shell/utils/timing'
import { holdFirst } from '@/components/common/rows/rowWindow'
import { aboveRows } from '@/components/common/rows/useRowDrag'
import { getStockCodeKey } from '@/dictionaries/identity/securities'
import { keyOfListed, listedUnder } from '../shared/listedSecurity'
import { SecurityItem, type SecurityMenuSubject } from '../shared/securityMenu'
import { tellUnsorted } from '../shared/tellUnsorted'
import type { EmitBoardEvent, QuoteBoardProps } from './boardProps'
import { exportBoard } from './export/exportBoard'
import { rowMenu } from './menu/rowMenu'
import { useWatchListEdits } from './menu/useWatchListEdits'
import type { BoardReport, BoardRow } from './params'
import type { BoardData } from './useBoardData'
import { useBoardJump } from './useBoardJump'
import { useBoardMoves } from './useBoardMoves'
import type { BoardSurface } from './useBoardSurface'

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
  const { columns, list, sight, selection } = data
  const params = () => props.params
  const report = (event: BoardReport) => emit('handleBuryPoint', event)

  // Made before the menu subjects, which take their product list from it.
  const jump = useBoardJump({
    quoteId,
    params,
    list: () => list.list.value,
    canDblclickJump: () => !!props.canDblclickJump,
    jumping: (code) => emit('tableDblclick', code),
    report,
  })
  const { remove, move, drag } = useWatchListEdits(params, data, report)
  const menu = rowMenu(props, report)

  // Everything a menu item may need, bound to the row it was opened on. The prefix picks the
  // second security of a comparing row; an empty one means the row's own.
  const subjectOf = (row: BoardRow, prefix = ''): SecurityMenuSubject => ({
    security: listedUnder(row, prefix),
    list: () => ({ name: props.params.name, items: jump.getCurrProductList(prefix) }),
    // Moves the row's own security whatever the prefix, and names it outright because the
    // selection may change while the menu is open.
    move: (end) => move(end, getStockCodeKey(row)),
    async exportData({ title, isAll }) {
      const tabName = props.params.name
      // Reported here and not by the menu, which skips exports, so that one that did not come
      // about is not counted.
      if (await exportBoard(props, data, isAll))
        report({ eventName: 'menu', menu: title, tabName, stock_code: '' })
    },
  })

  // Goes through the menu's own choice, so the key does nothing where the host does not offer the
  // item.
  function compareSelected() {
    const row = selection.row.value
    if (row) menu.choose(SecurityItem.MultipleShares, subjectOf(row))
  }

  /** In a row that compares two securities, the column says which one is meant. */
  function pointedAt(event: MouseEvent) {
    const found = surface.aim(event)
    if (!found?.row) return undefined
    const { row } = found
    const { comparePrefix = '' } = props.params
    // Without a prefix every id matches the empty string, which is harmless: both outcomes below
    // are then empty. With "h_", a click on "h_last_px" means the second security, unless the row
    // has none.
    const isOther = columns.columns.value[found.column]?.id.startsWith(comparePrefix)
    return { row, prefix: isOther && keyOfListed(row, comparePrefix) ? comparePrefix : '' }
  }

  // Window and line are handed over as refs, so that moves change the same state that the mouse
  // and the host change.
  const moves = useBoardMoves({
    rowWindow: () => sight.rowWindow.value,
    first: sight.first,
    line: selection.line,
    loops: () => !!props.canLoopScroll,
    moved: debounce(list.refresh, RESTING_TIME),
    acting: selection.tellNews,
    answers: {
      // Called without a security, a move takes the selected one, and outside a watch list there
      // is none, so the key has no effect there.
      toTop: () => move('top'),
      toBottom: () => move('bottom'),
      // A key that is held a moment too long would take the next rows, too.
      remove: ({ repeat }) => repeat || remove(),
      compare: compareSelected,
      // The key may have another meaning around the board.
      chart(event) {
        event.stopPropagation()
        const row = selection.row.value
        if (row && !event.repeat) void jump.open(row)
      },
    },
  })

  async function sortByField(id: string) {
    if (!props.canSort) return
    // Not awaited yet: the click is reported at once, whatever becomes of the sorting. The
    // direction is kept in a constant, so the event after the wait still tells the one that
    // belongs to this click.
    const sorting = list.sortBy(id)
    const { direction: sortType = 0 } = list.sort.value ?? {}
    report({
      eventName: 'sort',
      sort_mode: sortType ? '逆排序' : '正排序',
      sort_field: columns.columns.value.find((column) => column.id === id)?.name,
      tab_name: props.params.name,
    })
    // Failure is told to the user and success to the host; any other outcome passes silently.
    const outcome = await sorting
    if (outcome === 'failed') tellUnsorted()
    if (outcome === 'done') emit('updateSortField', { sortFieldName: id, sortType })
  }

  return {
    ...moves,
    sortByField,

    press(event: MouseEvent) {
      // The line is enough for selecting; the column matters only for opening and for the menu.
      const found = surface.aim(event)
      if (found) selection.select(found.line)
    },
    open(event: MouseEvent) {
      const found = pointedAt(event)
      if (found) void jump.open(found.row, found.prefix)
    },
    openMenu(event: MouseEvent) {
      const found = pointedAt(event)
      if (found) menu.open(subjectOf(found.row, found.prefix), event)
    },

    drag,
    dragging: {
      dragstart(event: DragEvent) {
        const found = surface.aim(event)
        // A drop counts its new place from the lines on screen, which match places in the stored
        // list only while the board shows the list's own order.
        if (found && data.isInOwnOrder()) drag.startDrag(found.line)
      },
      ...aboveRows(sight.rowHeight, drag.dragOver),
      dragend: drag.endDrag,
    },

    forHost: {
      handleDblclick: jump.handleDblclick,
      openQuotes: jump.openQuotes,

      /** Selects an entry of the list and brings it into sight. */
      changeSelected(index: number) {
        // A negative index changes neither the window nor the selection.
        if (index < 0) return
        sight.first.value = holdFirst({ ...sight.rowWindow.value, first: index })
        selection.select(index - sight.first.value)
      },

      /** Opens the quote page for the selected row. */
      openCurrentSelectedDetail() {
        const row = selection.row.value
        // The selection knows a row but no column, so it could not tell which of two compared
        // securities to open.
        if (row && !props.params.comparePrefix) void jump.open(row)
      },
    },
  }
}
