/*
 * Reorders the shown watch list and builds the context menu of a row, recording the use of both.
 * Menu entries and outside callers go through `moveToEnd`, drags through `useRowDrag`, and both
 * end in `move`, which changes the list. The options are getters read at the moment of an action,
 * so a move takes the list and selection as they then stand.
 */
import { DEFAULT_KEY } from '@/app_shell/store/optionals'
import { zuf } from '@/app_shell/zuf'
import { openRightMenus } from '@/components/common/directives/rightMenus'
import type { RowWindow } from '@/components/common/rows/rowWindow'
import { useRowDrag } from '@/components/common/rows/useRowDrag'
import type { StockCodeKey } from '@/contract/security'
import { getStockCodeKey, keyOf } from '@/dictionaries/identity/securities'
import type { ListedSecurity } from '../../shared/listedSecurity'
import { type ListEnd, moveInWatchList } from '../../shared/savingWatchList'
import { type MenuChoice, SecurityItem, securityMenuItems } from '../../shared/securityMenu'

export interface ListEditOptions {
  /** The key of the watch list that is shown, if it is one. */
  groupId: () => string | undefined
  current: () => StockCodeKey
  selected: () => StockCodeKey[]
  rowWindow: () => RowWindow
}

const { Watch, AddToGroup, RemoveFromGroup, MoveToTop, MoveToBottom } = SecurityItem

/** How usage records name a change of the watch lists. */
function describe({ item, title, groupId }: MenuChoice, stock_name?: string) {
  if (groupId === DEFAULT_KEY) {
    const add_or_delete = title === '加入自选股' ? '增加自选股' : '删除自选股'
    return { add_or_delete, operation_type: `列表${title}` }
  }
  const kind = item === AddToGroup ? '加入板块股-' : '从板块股删除-'
  // With a watch list as target the record joins both parts, as in "加入板块股-" plus the title;
  // without one the title stands alone.
  const operation_type = groupId ? kind + title : title
  return { operation_type, operation_variety: '简单报价盘', stock_name }
}

/** What the user changes in the watch lists from the quote page's list: by its menu, its keys, or by dragging. */
export function useListEdits({ groupId, current, selected, rowWindow }: ListEditOptions) {
  const track = (eventName: string, details: object) =>
    void zuf.api.sa.track({ eventName, stock_code: keyOf(current()), ...details })

  function move(to: ListEnd | number) {
    const [shown, items] = [groupId(), selected()]
    // An empty selection, or a list that is no watch list, leaves everything as it is.
    if (shown && items.length) void moveInWatchList(shown, items, to)
  }

  const reportMove = (operation_variety: string) =>
    track('stockoverview_simpleboard_order', {
      operation_type: '改变自选股顺序',
      operation_variety,
    })

  function moveToEnd(end: ListEnd) {
    if (!groupId()) return
    reportMove(end === 'top' ? '置顶部' : '置底部')
    move(end)
  }

  const drag = useRowDrag({
    count: () => Math.min(rowWindow().count, rowWindow().total),
    // `behind` counts within the window, the watch list from its start: with `first` at 20, a drop
    // at 3 moves to 23.
    dropped: (behind) => move(rowWindow().first + behind),
  })

  return {
    moveToEnd,
    ...drag,
    // Has to follow the spread of `drag`, whose own `endDrag` it replaces and calls first.
    endDrag(event?: DragEvent) {
      drag.endDrag(event)
      reportMove('鼠标拖动')
    },

    /** Sectors go into no watch list. */
    openMenu(row: ListedSecurity, event: MouseEvent) {
      const security = getStockCodeKey(row)
      const ids = [
        ...(row.blockcode ? [] : [Watch, AddToGroup, RemoveFromGroup]),
        ...(groupId() ? [MoveToTop, MoveToBottom] : []),
      ]
      const items = securityMenuItems(ids, {
        security,
        selected,
        move: moveToEnd,
        report(choice) {
          // Moves report themselves in `moveToEnd`, so they are left out here. This rests on the
          // order of the values in `SecurityItem`.
          if (choice.item < MoveToTop)
            track('stockoverview_individual', describe(choice, security.prod_name))
        },
      })
      // For a sector outside a watch list no entry is asked for, and an empty menu is not opened.
      if (items.length)
        openRightMenus({ name: 'QuoteSimpleBoardRightMenus', menus: [items] }, event)
    },
  }
}
