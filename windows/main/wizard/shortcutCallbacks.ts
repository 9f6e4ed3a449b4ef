/*
 * Gives each callback name of a hot key's entry the action that opens its tab. Every action takes
 * the entry and the jump, and passes that jump on to `openTab`. The rankings and the board also
 * report their use; the last action takes the tab's code and params from the entry itself.
 */
import { QUOTE_BOARD } from '@/app_shell/functions/functionCodes'
import { openTab } from '@/app_shell/jumps/jumps'
import type { Jump } from '@/app_shell/jumps/order'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import type { ShortcutEntry } from '@/contract/services/market'
import { withPlate } from '@/market_data/wizard/wizard'

type Action = (entry: ShortcutEntry, jump: Jump) => unknown

const report = (menu_name: string, code: string) =>
  void usageTracker.trackEventBasicOperation({
    eventName: 'terminal_main_menu',
    operation_type: '键盘精灵打开菜单',
    menu_name,
    menu_id: Number(code),
  })

/**
 * Name, code and component are fixed when the table is built; the entry's own name only becomes
 * `currPlate`.
 */
const ranking =
  (name: string, code: string, component: string): Action =>
  ({ name: currPlate }, jump) => {
    report(name, code)
    return openTab({ name, code, component, params: { currPlate } }, jump)
  }

async function rateRankBoard(entry: ShortcutEntry) {
  // A failed request and a plate without an id end alike, in the message; an id of 0 still counts.
  const tab = await withPlate(entry).catch(() => undefined)
  if (tab?.id !== undefined)
    return { code: QUOTE_BOARD, params: { tab, sortFieldName: 'px_change_rate' } }
  // Without its plate the board would say that there are no such securities.
  showMessageBox({ message: `“${entry.desc}”未能打开，请稍后重试。` })
  return undefined
}

/** What the hot keys do, by the name that their entries give. */
export const shortcutCallbacks: Record<ShortcutEntry['callbackName'], Action> = {
  createRankingTab: ranking('综合排名', '10201', 'vyr-view-ranking'),
  createFundRankingTab: ranking('基金综合排名', '10207', 'vyr-fund-ranking'),
  createBondRankingTab: ranking('债券综合排名', '10208', 'vyr-bond-ranking'),
  openRateRankBoard(entry, jump) {
    report(`报价-${entry.name}`, QUOTE_BOARD)
    // The promise is passed on without waiting, so `openTab` has the jump before the plate is
    // known.
    return openTab(rateRankBoard(entry), jump)
  },
  openShortcutWindow: ({ id, paramsObj }, jump) =>
    openTab({ code: String(id), params: paramsObj }, jump),
}
