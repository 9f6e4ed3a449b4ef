import type { Ref } from 'vue'
import { DEFAULT_KEY, useOptionalsStore } from '@/app_shell/store/optionals'
import type { StockCodeKey } from '@/contract/security'
import { getStockCodeKey, keyOf } from '@/dictionaries/identity/securities'
import { savingWatchList } from '../shared/savingWatchList'
import { type BoardReport, type BoardRow, ListKind, type QuoteBoardParams } from './params'

export interface WatchListEditOptions {
  params: () => QuoteBoardParams
  rows: () => readonly BoardRow[]
  /** The place of the selected row. */
  place: Ref<number>
  /** Brings an end of the list into sight. */
  showEnd: (end: 'top' | 'bottom') => void
  report: (report: BoardReport) => void
}

type Change = (what: { items: StockCodeKey[]; groupId: string }) => Promise<void>

/** "custom" and the name that a watch list was made with. */
const groupName = (groupId: string) => groupId.replace(/^custom/, '')

/** What the user changes in the watch list that the board shows. The board follows, because it shows the list. */
export function useWatchListEdits(options: WatchListEditOptions) {
  const { params, rows, place } = options
  const store = useOptionalsStore()

  async function edit(menu: string, change: Change) {
    const row = rows()[place.value]
    const { type, blockCode, name: tabName } = params()
    if (!row || type !== ListKind.WatchList) return
    const code = getStockCodeKey(row)
    options.report({ eventName: 'menu', menu, tabName, stock_code: keyOf(code) })
    await savingWatchList(change({ items: [code], groupId: String(blockCode) }))
  }

  return {
    remove() {
      const groupId = String(params().blockCode)
      const isDefault = groupId === DEFAULT_KEY
      const menu = isDefault ? '删除自选股' : `从板块删除-${groupName(groupId)}`
      return edit(menu, store.removeStock)
    },
    moveTop: () =>
      edit('右键菜单置于顶部', async (what) => {
        await store.moveTop(what)
        options.showEnd('top')
        place.value = 0
      }),
    moveBottom: () =>
      edit('右键菜单置于底部', async (what) => {
        await store.moveBottom(what)
        options.showEnd('bottom')
        place.value = rows().length - 1
      }),
  }
}
