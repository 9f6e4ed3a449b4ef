import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import type { PanelList } from '@/components/screens/panel'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'

/**
 * Makes a listener that hands on the whole product of the newest selection. One that nobody knows is ignored; one that
 * could not be asked for goes on without its name, so that a chain never stays under another underlying's row.
 */
export function lookingUp(take: (product: StockCodeKey, list?: PanelList) => void) {
  let newest: StockCodeKey | undefined
  return async (security?: StockCodeKey, list?: PanelList) => {
    if (!security?.prod_code) return
    newest = security
    const product = await zuf.api.fin.cache.getProdDetail(keyOf(security)).catch((error) => {
      logFailure(`${keyOf(security)} could not be looked up`, error, 'warn')
      return security
    })
    if (product && newest === security) take(product, list)
  }
}
