import { QUOTE } from '@/app_shell/functions/functionCodes'
import type { CustomIndex } from '@/app_shell/records/customIndexes'
import { firstSecurity, useCommonStore } from '@/app_shell/store/common'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { zuf } from '@/app_shell/zuf'
import { savingWatchList } from '@/components/quotes/shared/savingWatchList'
import type { StockCodeKey } from '@/contract/security'
import { identityOf, isEqualStock } from '@/dictionaries/identity/securities'
import { securityOf } from './indexDraft'

async function leaveWatchLists(gone: StockCodeKey) {
  const store = useOptionalsStore()
  const holders = Object.entries(store.data).filter(([, { items }]) =>
    items.some((item) => identityOf(item) === identityOf(gone)),
  )
  for (const [groupId] of holders)
    await savingWatchList(store.removeStock({ items: [gone], groupId }))
}

/** The quote view would open with it again, and its tab bears the name. */
async function leaveQuoteView(gone: StockCodeKey) {
  const common = useCommonStore()
  if (!isEqualStock(common.stockCodeKey, gone)) return
  common.stockCodeKey = { ...firstSecurity }
  const tabs = await zuf.api.platform.getAllTabsMeta()
  const tab = tabs?.find(({ code }) => code === QUOTE)
  if (tab) await zuf.api.platform.closeTabById(tab.id)
}

/** Of an index that is gone, no quote would ever come again. */
export function leaveEverywhere(index: CustomIndex) {
  const gone = securityOf(index)
  return Promise.all([leaveWatchLists(gone), leaveQuoteView(gone)])
}
