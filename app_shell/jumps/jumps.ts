import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { isDisplayed, isWebview, readerAddress } from '../embedded/pages'
import {
  DEEP_MATERIAL,
  MULTIPLE_SECURITIES,
  PRICE_DISTRIBUTION,
  QUOTE,
  TICK_DETAIL,
} from '../functions/functionCodes'
import { useCommonStore } from '../store/common'
import { type QuoteList, useQuotesStore } from '../store/quotes'
import { useShortcutKeyStore } from '../store/shortcutKey'
import { zuf } from '../zuf'
import { commonRules, type F9Rule, getGilCodeMap, showF9 } from './f9'

/** Ways from any screen to a view of one security: the store tells the view which one. */

export const openView = (code: string) => zuf.api.platform.publish('vyr/main/tab/create', { code })

/** The quote view then steps through the list that the board has prepared. */
export async function jumpToQuote(security: StockCodeKey, tabId?: string) {
  const quotes = useQuotesStore()
  await useCommonStore().updateStockCodeKey(security)
  quotes.setMarketData(quotes.prepareMarketData)
  const lastQuote = tabId === undefined ? undefined : quotes.currentTabLastQuote[tabId]
  zuf.channel.publish('quotes/setMarketData', lastQuote)
  await openView(QUOTE)
}

/** The quote view then steps through the index's market. */
export async function jumpToIndex({
  prod_code,
  finance_mic,
  hq_type_code,
  prod_name,
}: StockCodeKey) {
  const common = useCommonStore()
  useShortcutKeyStore().setGoBackQuote(true)
  common.updateCurrProductList(zuf.api.fin.cache.getProductList([finance_mic]))
  await common.updateStockCodeKey({ prod_code, finance_mic, hq_type_code, prod_name })
  await openView(QUOTE)
}

/** Shows a list's securities side by side, with this one selected. */
export async function jumpToMultipleShares(security: StockCodeKey, marketData: QuoteList) {
  useQuotesStore().setMultipleSharesData({ marketData, quoteBoardSelectedStock: security })
  await openView(MULTIPLE_SECURITIES)
}

/** The same for the list that a board has left, if there is one. */
export async function openMultipleShares() {
  if (useQuotesStore().multipleSharesData.marketData?.items.length)
    await openView(MULTIPLE_SECURITIES)
}

export async function jumpToTickDetial(security: StockCodeKey) {
  useShortcutKeyStore().setTickDetailStock(security)
  await openView(TICK_DETAIL)
}

export async function jumpToQuoteDetail(security: StockCodeKey) {
  void zuf.api.sa.track({
    eventName: 'stockoverview_right_region_click',
    info_name: '分时成交跳转',
    stock_name: security.prod_name,
    stock_code: keyOf(security),
  })
  await jumpToTickDetial(security)
}

export async function jumpToPriceDistribution(security: StockCodeKey) {
  useShortcutKeyStore().setPriceDistrubutionStock(security)
  await openView(PRICE_DISTRIBUTION)
}

export async function jumpToDeepMaterial(security: StockCodeKey) {
  if (!showF9(security)) return
  const { prod_code: code, prod_name: name, finance_mic: hqMarketCode } = security
  const mapping = await getGilCodeMap(security)
  useShortcutKeyStore().setDeepMaterial({ code, name, ...mapping, hqMarketCode })
  await openView(DEEP_MATERIAL)
}

const profileRules: readonly F9Rule[] = [
  ...commonRules,
  { one: [210000], two: [210004], page: ['BONDF9RateSecurities', 'MBQ1000241'] },
  { one: [210000], page: ['BONDF9', 'MBQ1000240'] },
]

/** From a panel to one section of the material: `nodeidFunc` names it for each kind of page. */
export async function openDeepMaterialByHscode(
  security: StockCodeKey & { nodeidFunc?: (categoryCode: string) => string | undefined },
) {
  const { prod_code: code, prod_name: name, finance_mic: hqMarketCode, nodeidFunc } = security
  const mapping = await getGilCodeMap(security, profileRules)
  const nodeid = nodeidFunc?.(mapping.categoryCode) ?? null
  useShortcutKeyStore().setDeepMaterial({ code, name, ...mapping, hqMarketCode, nodeid })
  await openView(DEEP_MATERIAL)
}

/** ".../thematic/stock/600000.SH?x=1" → "600000.SH" */
export const gilCodeOf = (address: string) => /.*thematic\/[^/]*\/([^/?]+)/.exec(address)?.[1]

/** From the material on a security back to its quotes. */
export async function jumpToQuoteFromDeepMaterial() {
  const page = [...document.querySelectorAll('.main-tab-content')]
    .filter(isWebview)
    .find(isDisplayed)
  const gilCode = page && gilCodeOf(await readerAddress(page))
  if (!gilCode) return
  const { cache, plate } = zuf.api.fin
  const [found] = await plate.getSecurityByGilCode(gilCode)
  if (!found) return
  const { prod_code, finance_mic, prod_name } = found
  const hq_type_code = (await cache.getHqTypeCode(keyOf({ prod_code, finance_mic }))) ?? ''
  await useCommonStore().updateStockCodeKey({ prod_code, finance_mic, prod_name, hq_type_code })
  await openView(QUOTE)
}
