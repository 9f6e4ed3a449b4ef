import { QUOTE_BOARD } from '@/app_shell/functions/functionCodes'
import { openFoundTab, openTabInFront } from '@/app_shell/jumps/jumps'
import { beginJump } from '@/app_shell/jumps/order'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import type { ShortcutEntry } from '@/contract/services/market'
import { withPlate } from '@/market_data/wizard/wizard'

type Action = (entry: ShortcutEntry) => unknown

const report = (menu_name: string, code: string) =>
  void usageTracker.trackEventBasicOperation({
    eventName: 'terminal_main_menu',
    operation_type: '键盘精灵打开菜单',
    menu_name,
    menu_id: Number(code),
  })

const ranking =
  (name: string, code: string, component: string): Action =>
  ({ name: currPlate }) => {
    report(name, code)
    void openTabInFront({ name, code, component, params: { currPlate } })
  }

/** What the hot keys do, by the name that their entries give. */
export const shortcutCallbacks: Record<ShortcutEntry['callbackName'], Action> = {
  createRankingTab: ranking('综合排名', '10201', 'vyr-view-ranking'),
  createFundRankingTab: ranking('基金综合排名', '10207', 'vyr-fund-ranking'),
  createBondRankingTab: ranking('债券综合排名', '10208', 'vyr-bond-ranking'),
  async openRateRankBoard(entry) {
    report(`报价-${entry.name}`, QUOTE_BOARD)
    const isNewest = beginJump(QUOTE_BOARD)
    const tab = await withPlate(entry).catch(() => undefined)
    if (!isNewest()) return
    // Without its plate the board would say that there are no such securities.
    if (tab?.id === undefined)
      return void showMessageBox({ message: `“${entry.desc}”未能打开，请稍后重试。` })
    void openFoundTab({ code: QUOTE_BOARD, params: { tab, sortFieldName: 'px_change_rate' } })
  },
  openShortcutWindow: ({ id, paramsObj }) =>
    openTabInFront({ code: String(id), params: paramsObj }),
}
