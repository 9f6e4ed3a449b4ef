import { useCommonStore } from '@/app_shell/store/common'
import { DEFAULT_KEY, useOptionalsStore } from '@/app_shell/store/optionals'
import { zuf } from '@/app_shell/zuf'
import type { StockCodeKey } from '@/contract/security'
import type { SecurityInfo, ShortcutItem, WizardItem } from '@/contract/services/market'
import { formatProdCode, formatProdName } from '@/dictionaries/identity/display'
import { isEqualStock, isStockExist, keyOf } from '@/dictionaries/identity/securities'
import { IsForeignCurrency } from '@/dictionaries/market/keyTests'

/** A security that a search has found, with its type. */
export type FoundSecurity = SecurityInfo & StockCodeKey

export const isShortcut = (item: WizardItem): item is ShortcutItem => 'type' in item

const statuses = '发行失败|终止上市|暂停上市|已交割|已到期|上市失败'
const statusSuffix = new RegExp(`(?:\\((${statuses})\\)|（(${statuses})）)$`)

/** The service writes into a name what has become of the security. */
export function splitStatus(name = '') {
  const [, narrow, wide] = statusSuffix.exec(name) ?? []
  return { name_without_status: name.replace(statusSuffix, ''), status: narrow ?? wide ?? '' }
}

/** What a field shows of the security that it holds. */
export const labelOf = ({ display_prod_code, prod_code, prod_name = '' }: StockCodeKey) =>
  `${display_prod_code || prod_code} ${prod_name}`.trim()

/** The search knows no types, and calls currency pairs otherwise than their market does. */
export async function complete(found: SecurityInfo): Promise<FoundSecurity> {
  const { cache } = zuf.api.fin
  const key = keyOf(found)
  const detail = IsForeignCurrency(found) ? await cache.getProdDetail(key) : undefined
  const security = {
    ...found,
    prod_name: detail?.prod_name?.replace('即期报价', '') ?? found.prod_name,
    hq_type_code:
      detail?.hq_type_code || found.hq_type_code || ((await cache.getHqTypeCode(key)) ?? ''),
  }
  return {
    ...security,
    prod_name: formatProdName(security),
    display_prod_code: formatProdCode(security),
  }
}

const MAIN_BOARD = 'XSHG.ESA.M'

async function listOfMarket(market: string) {
  const { cache, plate } = zuf.api.fin
  // The security opens all the same when its neighbours cannot be had.
  if (market === 'OF') return plate.getSecurityByHsexchangecode(market).catch(() => [])
  if (market !== 'BONDCFES' && market !== 'FXCFES') return cache.getProductList([market])
  return (useOptionalsStore().optionalData[DEFAULT_KEY]?.items ?? []).map((item) => ({ ...item }))
}

/** Gives the views that open next something to step through. Whoever comes back to a security goes on where he was. */
export async function prepareNeighbours(security: StockCodeKey) {
  const { stockCodeKey, currProductList, updateCurrProductList } = useCommonStore()
  if (isEqualStock(stockCodeKey, security) && isStockExist(currProductList, security) >= 0) return
  const list = (await listOfMarket(security.finance_mic)) as StockCodeKey[]
  updateCurrProductList(list.length ? list : zuf.api.fin.cache.getProductList([MAIN_BOARD]))
}
