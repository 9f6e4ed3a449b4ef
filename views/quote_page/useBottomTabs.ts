/*
 * Keeps the tabs of the current security and builds them anew when it changes. The tabs known at
 * once are shown first; a lookup of an index's members may replace them later. Lookups can
 * overlap, so a late answer counts only while the list it belongs to is still in place.
 */
import { shallowRef, watch } from 'vue'
import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import type { PanelTab } from '@/components/quotes/detail/useChosenTab'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { bottomTabsOf, needsMemberList, withMemberList } from './bottomTabs'
import { subjectOf } from './subject'

/** The tabs below the charts of a security. */
export function useBottomTabs(security: () => StockCodeKey) {
  // Has to be shallow: a deep `ref` would hand back a proxy, and `tabs.value === own` would not
  // hold.
  const tabs = shallowRef<readonly PanelTab[]>([])

  async function build(current: StockCodeKey) {
    const subject = subjectOf(current)
    const own = (tabs.value = bottomTabsOf(subject))
    if (!needsMemberList(subject)) return
    try {
      const members = await zuf.api.fin.index.getIndexConstituentStock(keyOf(current))
      // The user may have gone on to another security.
      if (members.length && tabs.value === own) tabs.value = withMemberList(own, members)
    } catch (error) {
      logFailure(`The members of ${keyOf(current)} are asked for as a block`, error, 'warn')
    }
  }
  watch(security, build, { immediate: true })
  return tabs
}
