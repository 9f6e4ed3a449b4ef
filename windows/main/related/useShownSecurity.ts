import { shallowRef, watch } from 'vue'
import { isHQ } from '@/app_shell/flags'
import { useCommonStore } from '@/app_shell/store/common'
import { zuf } from '@/app_shell/zuf'
import { useTopic } from '@/components/common/useTopic'
import type { StockCodeKey } from '@/contract/security'
import { hideRelatedPlateRightMenu, keyOf } from '@/dictionaries/identity/securities'

/** The security whose sectors are shown: any view may ask for it, and then it follows that view's selection. */
export function useShownSecurity() {
  const shown = shallowRef<StockCodeKey>()
  /** The last security asked for. It may still wait for its type. */
  let wanted: StockCodeKey | undefined

  const close = () => (shown.value = wanted = undefined)

  async function show(security: StockCodeKey) {
    wanted = security
    security.hq_type_code ||= (await zuf.api.fin.cache.getHqTypeCode(keyOf(security))) ?? ''
    if (wanted !== security) return
    if (hideRelatedPlateRightMenu(security, isHQ)) close()
    else shown.value = security
  }

  useTopic('quote/relatedPlate', ({ code, eventName }) => {
    if (code?.prod_code && (eventName === 'open' || wanted)) void show({ ...code })
  })

  const common = useCommonStore()
  watch(() => common.selectedTabId, close)

  return { shown, close }
}
