import type { StockCodeKey } from '@/contract/security'
import type { AddTabOptions } from '@/contract/topics'
import { getStockCodeKey, keyOf } from '@/dictionaries/identity/securities'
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
import { nextSecurity } from './nextSecurity'
import { beginJump, type Jump, requestTab, claimView } from './order'
import { type Subject, subjectStoreOf } from './subjects'

/**
 * Ways from any screen to any view. Each says what it opens, or gives a promise of it: where that comes in front, and
 * what is pressed meanwhile, is decided here.
 */

/** What is not found opens nothing. */
type Wanted<Found> = Found | Promise<Found | undefined>

export async function openTab(wanted: Wanted<AddTabOptions>, jump = beginJump()) {
  const tab = await wanted
  if (tab) await requestTab(tab, jump)
}

/** A new current security brings the view with it. Without a list or a period, that keeps its own. */
function openQuote({ security, list, neighbours, period }: Subject, jump: Jump) {
  if (list) useQuotesStore().setMarketData(list)
  if (neighbours) useCommonStore().updateCurrProductList(neighbours)
  const opening = { params: period === undefined ? undefined : { currentType: period } }
  return useCommonStore().updateStockCodeKey(security, { jump, isFinal: true, opening })
}

async function openFor(code: string, wanted: Wanted<Subject>, jump: Jump) {
  const subject = await wanted
  if (!subject || !claimView(code, jump)) return
  if (code === QUOTE) return openQuote(subject, jump)
  subjectStoreOf(code).put(subject)
  await requestTab({ code }, jump)
}

/** Opens a view for what it shall show; without anything, as its user has left it. */
export function openView(code: string, wanted?: Wanted<Subject>, jump = beginJump()) {
  if (!wanted) return requestTab({ code }, jump)
  const opened = openFor(code, wanted, jump)
  return code === QUOTE ? nextSecurity.follow(jump, opened) : opened
}

/** Opens what is still looked up, and may turn out to be a security or something else. */
export function openFound<Found extends object>(
  found: Promise<Found | undefined>,
  open: (found: Found, jump: Jump) => unknown,
) {
  const jump = beginJump()
  return nextSecurity.follow(
    jump,
    found.then((it) => it && open(it, jump)),
  )
}

/** On the page of one security, the user chooses another, or passes by it with a key that may lead on. */
export const changeSecurity = (security: StockCodeKey, isPassing = false) =>
  useCommonStore().updateStockCodeKey(security, { isFinal: !isPassing })

/** The quote view then steps through the list that was prepared for it, or through the one last used in the tab. */
export async function jumpToQuote(security: StockCodeKey, tabId?: string) {
  const quotes = useQuotesStore()
  const list = quotes.prepareMarketData ?? undefined
  quotes.updatePrepareMarketData(null)
  const lastQuote = tabId === undefined ? undefined : quotes.currentTabLastQuote[tabId]
  zuf.channel.publish('quotes/setMarketData', lastQuote)
  await openView(QUOTE, { security, list })
}

async function withNeighbours(wanted: Wanted<StockCodeKey>, period?: number) {
  const security = await wanted
  if (!security) return undefined
  const neighbours = zuf.api.fin.cache.getProductList([security.finance_mic])
  return { security: getStockCodeKey(security), neighbours, period }
}

/** The quote view then steps through the security's whole market. */
export const jumpWithinMarket = (wanted: Wanted<StockCodeKey>, period?: number) =>
  openView(QUOTE, withNeighbours(wanted, period))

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

async function openMaterial(
  security: StockCodeKey,
  jump = beginJump(),
  rules?: readonly F9Rule[],
  sectionOf?: (categoryCode: string) => string | undefined,
) {
  const { prod_code: code, prod_name: name, finance_mic: hqMarketCode } = security
  const mapping = await getGilCodeMap(security, rules)
  if (!claimView(DEEP_MATERIAL, jump)) return
  const nodeid = sectionOf?.(mapping.categoryCode) ?? null
  useShortcutKeyStore().setDeepMaterial({ code, name, ...mapping, hqMarketCode, nodeid })
  await openTab({ code: DEEP_MATERIAL }, jump)
}

export async function jumpToDeepMaterial(security: StockCodeKey, jump?: Jump) {
  if (showF9(security)) await openMaterial(security, jump)
}

const profileRules: readonly F9Rule[] = [
  ...commonRules,
  { one: [210000], two: [210004], page: ['BONDF9RateSecurities', 'MBQ1000241'] },
  { one: [210000], page: ['BONDF9', 'MBQ1000240'] },
]

/** From a panel to one section of the material: `nodeidFunc` names it for each kind of page. */
export const openDeepMaterialByHscode = (
  security: StockCodeKey & { nodeidFunc?: (categoryCode: string) => string | undefined },
) => openMaterial(security, undefined, profileRules, security.nodeidFunc)

/** ".../thematic/stock/600000.SH?x=1" → "600000.SH" */
export const gilCodeOf = (address: string) => /.*thematic\/[^/]*\/([^/?]+)/.exec(address)?.[1]

/** Nothing where what was chosen before is not found, or the page is about something else. */
async function subjectOfPage() {
  if (!(await nextSecurity.arrived())) return undefined
  const page = [...document.querySelectorAll('.main-tab-content')]
    .filter(isWebview)
    .find(isDisplayed)
  const gilCode = page && gilCodeOf(await readerAddress(page))
  const { cache, plate } = zuf.api.fin
  const [found] = gilCode ? await plate.getSecurityByGilCode(gilCode) : []
  if (!found) return undefined
  const { prod_code, finance_mic, prod_name } = found
  const hq_type_code = (await cache.getHqTypeCode(keyOf({ prod_code, finance_mic }))) ?? ''
  return { security: { prod_code, finance_mic, prod_name, hq_type_code } }
}

/** From the material on a security back to its quotes, for which keys that follow are meant. */
export const jumpToQuoteFromDeepMaterial = () => openView(QUOTE, subjectOfPage())
