import { DEFAULT_KEY, useOptionalsStore } from '@/app_shell/store/optionals'
import { useRowDrag } from '@/components/common/rows/useRowDrag'
import type { StockCodeKey } from '@/contract/security'
import { getStockCodeKey, isStockExist, keyOf } from '@/dictionaries/identity/securities'
import { type ListEnd, moveInWatchList, savingWatchList } from '../../shared/savingWatchList'
import { type BoardReport, ListKind, type QuoteBoardParams } from '../params'
import type { BoardData } from '../useBoardData'

const moveNames = { top: '右键菜单置于顶部', bottom: '右键菜单置于底部' }

/** What the user changes in the watch list that the board shows. The board follows, because it shows the list. */
export function useWatchListEdits(
  params: () => QuoteBoardParams,
  { sight, rows, selection, isInOwnOrder }: BoardData,
  report: (report: BoardReport) => void,
) {
  const store = useOptionalsStore()
  const groupId = () => String(params().blockCode)
  const isWatchList = () => params().type === ListKind.WatchList

  const selected = () =>
    isWatchList() && selection.row.value && getStockCodeKey(selection.row.value)

  const reportMenu = (menu: string, security: StockCodeKey) =>
    report({ eventName: 'menu', menu, tabName: params().name, stock_code: keyOf(security) })

  /** Who goes on meanwhile, to another list or another row, is not called back to the moved one. */
  const whereabouts = () => [groupId(), sight.first.value, selection.choices()].join()

  /** Answers whether the board now shows the security in its new place. */
  async function moveTo(security: StockCodeKey, to: ListEnd | number) {
    const before = whereabouts()
    const isMoved = await moveInWatchList(groupId(), [security], to)
    return isMoved && before === whereabouts() && isInOwnOrder()
  }

  /** Others may have changed the list, too: who goes on with Delete means the moved security, not a line. */
  function select(security: StockCodeKey) {
    selection.line.value = isStockExist(rows.value, security)
  }

  async function dropped(behind: number, from: number) {
    const row = rows.value[from]
    if (!row || behind === from - 1) return
    const security = getStockCodeKey(row)
    if (!(await moveTo(security, sight.rowWindow.value.first + behind))) return
    select(security)
    report({
      eventName: 'move',
      operation_type: behind < from ? '鼠标向上拖拽' : '鼠标向下拖拽',
      stock_code: keyOf(row),
      tab_name: params().name,
    })
  }

  return {
    drag: useRowDrag({ count: () => rows.value.length, dropped }),

    async remove() {
      const security = selected()
      if (!security) return
      const isDefault = groupId() === DEFAULT_KEY
      reportMenu(isDefault ? '删除自选股' : `从板块删除-${store.data[groupId()]?.name}`, security)
      await savingWatchList(store.removeStock({ items: [security], groupId: groupId() }))
    },

    /** The selected row, or the one whose menu was opened: another may be selected since. */
    async move(end: ListEnd, security = selected()) {
      if (!security) return
      reportMenu(moveNames[end], security)
      if (!(await moveTo(security, end))) return
      sight.first.value = end === 'top' ? 0 : sight.rowWindow.value.total
      select(security)
    },
  }
}
