/*
 * Removes a deleted index from chart overlays, watch lists and single-security views.
 * `leaveEverywhere` first turns the index into the security under which the others know it, then
 * clears the charts and starts the watch lists and the views side by side. Its promise resolves
 * when both are done and rejects if either fails.
 */
import {
  HISTORY_DEALS,
  MULTIPLE_PERIODS,
  PRICE_DISTRIBUTION,
  QUOTE,
  TICK_DETAIL,
} from '@/app_shell/functions/functionCodes'
import { securityShownBy, subjectStores } from '@/app_shell/jumps/subjects'
import type { CustomIndex } from '@/app_shell/records/customIndexes'
import { firstSecurity, useCommonStore } from '@/app_shell/store/common'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { zuf } from '@/app_shell/zuf'
import { leaveCharts } from '@/components/quotes/charts/overlays/overlayList'
import { savingWatchList } from '@/components/quotes/shared/savingWatchList'
import type { StockCodeKey } from '@/contract/security'
import { identityOf, isEqualStock, keyOf } from '@/dictionaries/identity/securities'
import { securityOf } from './indexDraft'

async function leaveWatchLists(gone: StockCodeKey) {
  const store = useOptionalsStore()
  // The groups are gathered before the first removal, so changes to the store meanwhile do not
  // disturb the loop.
  const holders = Object.entries(store.data).filter(([, { items }]) =>
    items.some((item) => identityOf(item) === identityOf(gone)),
  )
  // Groups are saved one after another, each waiting for the one before.
  for (const [groupId] of holders)
    await savingWatchList(store.removeStock({ items: [gone], groupId }))
}

const viewsOfOne = [QUOTE, TICK_DETAIL, PRICE_DISTRIBUTION, HISTORY_DEALS, MULTIPLE_PERIODS]

/** Views that show the index would open with it again, and go on asking for it. */
async function leaveViews(gone: StockCodeKey) {
  const common = useCommonStore()
  // Has to be worked out before the subjects are replaced below, because it compares what each
  // view shows now with the index.
  const shown = viewsOfOne.filter((code) => isEqualStock(securityShownBy(code), gone))
  if (!shown.length) return
  // A copy, so that later changes to the store's key do not reach the shared `firstSecurity`.
  if (isEqualStock(common.stockCodeKey, gone)) common.stockCodeKey = { ...firstSecurity }
  // Subjects are replaced before the tabs are closed, so a view opened again starts with the
  // common security. Codes without a store of their own are skipped.
  for (const code of shown) subjectStores[code]?.put({ security: common.stockCodeKey })
  const tabs = (await zuf.api.platform.getAllTabsMeta()) ?? []
  for (const { id, code } of tabs)
    if (code && shown.includes(code)) await zuf.api.platform.closeTabById(id)
}

/** Takes an index that is gone from all that shows it: no quote of it would ever come again. */
export function leaveEverywhere(index: CustomIndex) {
  const gone = securityOf(index)
  leaveCharts(keyOf(gone))
  return Promise.all([leaveWatchLists(gone), leaveViews(gone)])
}
