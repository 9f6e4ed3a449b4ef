import type { StockCodeKey } from '@/contract/security'
import type { AddTabOptions } from '@/contract/topics'
import { keyOf } from '@/dictionaries/identity/securities'
import { isDisplayed, isWebview, readerAddress } from '../embedded/pages'
import {
  DEEP_MATERIAL,
  MULTIPLE_SECURITIES,
  PRICE_DISTRIBUTION,
  QUOTE,
  TICK_DETAIL,
} from '../functions/functionCodes'
import { settleChoice, useCommonStore } from '../store/common'
import { type QuoteList, useQuotesStore } from '../store/quotes'
import { useShortcutKeyStore } from '../store/shortcutKey'
import { zuf } from '../zuf'
import { nextSecurity } from './choices'
import { commonRules, type F9Rule, getGilCodeMap, showF9 } from './f9'
import { beginJump, isPast } from './order'
import { subjectStores, type Subject } from './subjects'

/** Ways from any screen to a view of one security. */

/** A new current security brings the view with it. Without a list or a period, that keeps its own. */
function openQuote({ security, list, period }: Subject) {
  if (list) useQuotesStore().setMarketData(list)
  const params = period === undefined ? undefined : { currentType: period }
  const shown = useCommonStore().updateStockCodeKey(security, { opening: { params } })
  settleChoice()
  return shown
}

/** On the page of one security, the user chooses another, or passes by it with a key that may lead on. */
export function changeSecurity(security: StockCodeKey, isPassing = false) {
  beginJump(QUOTE)
  const shown = useCommonStore().updateStockCodeKey(security)
  if (!isPassing) settleChoice()
  return shown
}

/** For what had to be looked up: a code that the user has entered meanwhile is newer, and comes in front of it. */
export const openFoundTab = (tab: AddTabOptions) =>
  zuf.api.platform.publish('vyr/main/tab/create', tab)

/** Opens a tab in front, unless the user has gone elsewhere since he asked for it. */
export async function openTabInFront(tab: AddTabOptions) {
  if (isPast(tab.code)) return
  const isNewest = beginJump(tab.code)
  await openFoundTab(isNewest() ? tab : { ...tab, isBehind: true })
}

/** Opens a view for what it shall show; without anything, as its user has left it. */
export async function openView(code: string, subject?: Subject) {
  if (isPast(code)) return
  if (subject && code === QUOTE) {
    beginJump(code)
    return openQuote(subject)
  }
  if (subject) subjectStores[code]!.put(subject)
  await openTabInFront({ code })
}

/** The quote view then steps through the list that was prepared for it, or through the one last used in the tab. */
export async function jumpToQuote(security: StockCodeKey, tabId?: string) {
  const quotes = useQuotesStore()
  const list = quotes.prepareMarketData ?? undefined
  quotes.updatePrepareMarketData(null)
  const lastQuote = tabId === undefined ? undefined : quotes.currentTabLastQuote[tabId]
  zuf.channel.publish('quotes/setMarketData', lastQuote)
  await openView(QUOTE, { security, list })
}

/** The quote view then steps through the security's whole market. */
export async function jumpWithinMarket(security: StockCodeKey, period?: number) {
  const { prod_code, finance_mic, hq_type_code, prod_name } = security
  useCommonStore().updateCurrProductList(zuf.api.fin.cache.getProductList([finance_mic]))
  await openView(QUOTE, {
    security: { prod_code, finance_mic, hq_type_code, prod_name },
    period,
  })
}

/** Shows a list's securities side by side, with this one selected. */
export const jumpToMultipleShares = (security: StockCodeKey, list: QuoteList) =>
  openView(MULTIPLE_SECURITIES, { security, list })

/** Shows the securities of the list that a board has left side by side, if there is one. */
export async function openMultipleShares() {
  if (useQuotesStore().multipleSharesData.marketData?.items.length)
    await openView(MULTIPLE_SECURITIES)
}

export const jumpToTickDetial = (security: StockCodeKey) => openView(TICK_DETAIL, { security })

export async function jumpToQuoteDetail(security: StockCodeKey) {
  void zuf.api.sa.track({
    eventName: 'stockoverview_right_region_click',
    info_name: '分时成交跳转',
    stock_name: security.prod_name,
    stock_code: keyOf(security),
  })
  await jumpToTickDetial(security)
}

export const jumpToPriceDistribution = (security: StockCodeKey) =>
  openView(PRICE_DISTRIBUTION, { security })

/** Answers whether its page was asked for: the user may have gone on meanwhile. */
async function openMaterial(
  security: StockCodeKey,
  rules?: readonly F9Rule[],
  sectionOf?: (categoryCode: string) => string | undefined,
) {
  const { prod_code: code, prod_name: name, finance_mic: hqMarketCode } = security
  const isNewest = beginJump(DEEP_MATERIAL)
  const mapping = await getGilCodeMap(security, rules)
  if (!isNewest()) return false
  const nodeid = sectionOf?.(mapping.categoryCode) ?? null
  useShortcutKeyStore().setDeepMaterial({ code, name, ...mapping, hqMarketCode, nodeid })
  await openFoundTab({ code: DEEP_MATERIAL })
  return true
}

export const jumpToDeepMaterial = async (security: StockCodeKey) =>
  showF9(security) && openMaterial(security)

const profileRules: readonly F9Rule[] = [
  ...commonRules,
  { one: [210000], two: [210004], page: ['BONDF9RateSecurities', 'MBQ1000241'] },
  { one: [210000], page: ['BONDF9', 'MBQ1000240'] },
]

/** From a panel to one section of the material: `nodeidFunc` names it for each kind of page. */
export async function openDeepMaterialByHscode(
  security: StockCodeKey & { nodeidFunc?: (categoryCode: string) => string | undefined },
) {
  await openMaterial(security, profileRules, security.nodeidFunc)
}

/** ".../thematic/stock/600000.SH?x=1" → "600000.SH" */
export const gilCodeOf = (address: string) => /.*thematic\/[^/]*\/([^/?]+)/.exec(address)?.[1]

/** Answers whether there are any: the page may be about something else, or the user gone on. */
async function openQuoteOfPage() {
  const isNewest = beginJump(QUOTE)
  const page = [...document.querySelectorAll('.main-tab-content')]
    .filter(isWebview)
    .find(isDisplayed)
  const gilCode = page && gilCodeOf(await readerAddress(page))
  if (!gilCode) return false
  const { cache, plate } = zuf.api.fin
  const [found] = await plate.getSecurityByGilCode(gilCode)
  if (!found) return false
  const { prod_code, finance_mic, prod_name } = found
  const hq_type_code = (await cache.getHqTypeCode(keyOf({ prod_code, finance_mic }))) ?? ''
  if (!isNewest()) return false
  await openQuote({ security: { prod_code, finance_mic, prod_name, hq_type_code } })
  return true
}

/** From the material on a security back to its quotes, for which keys that follow are meant. */
export async function jumpToQuoteFromDeepMaterial() {
  if (nextSecurity.areComing() && !(await nextSecurity.arrived())) return
  nextSecurity.follow(openQuoteOfPage())
}
