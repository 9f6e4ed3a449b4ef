/*
 * Builds the market interface that pages use: what this page answers itself comes first, and other
 * names fall through to the market plugin. setFinProxy hands the record and live modules the
 * functions they need, then puts the proxy in place and registers it under api.fin. Code that
 * needs the plugin's own cache reaches it as zuf.api.pluginFin.cache, past this proxy.
 */
import type { MarketData } from '@/contract/services/market'
import { favoriteMenus } from '@/app_shell/records/favorites'
import { provideRecordPost } from '@/app_shell/records/request'
import { zuf } from '@/app_shell/zuf'
import { cacheHqTypeCode, getHqTypeCode, getProdDetail } from './caches/identities'
import { allProducts, allSummaries, productsOf, summaryOf } from './caches/marketTables'
import { findNewDays } from './caches/newDays'
import { updateMarketData } from './caches/renewTables'
import { getTradeSectionGroup } from './caches/tradePeriods'
import { hqDataPost } from './http/client'
import * as live from './live'
import { codeTableModal } from './plates/codeTable'
import { block } from './requests/block'
import { excel } from './requests/excel'
import { news } from './requests/news'
import { get, quote } from './requests/quote'
import { whySilent } from './requests/real'
import { getServerAddress } from './servers'
import { getWizardData } from './wizard/wizard'

/** What the page answers itself. */
const members = {
  market: {
    getDetail: get('/quote/v1/market/detail'),
    getHoliday: get('/quote/v1/market/holiday'),
    getList: get('/quote/v1/market/list'),
    getSummary: get('/quote/v1/market/summary'),
  },
  quote,
  block,
  news,
  excel,
  cache: {
    // Copies are one level deep: a caller may set a product's fields without touching the table,
    // but nested values are still shared.
    getProductList: (keys) => keys.flatMap((key) => productsOf(key).map((each) => ({ ...each }))),
    getAllProductList: allProducts,
    getPrimaryMarketSummary: (market) => allSummaries()[market],
    getMarketSummary: summaryOf,
    getAllMarketSummary: allSummaries,
    getTradeSectionGroup,
    cacheHqTypeCode,
    getHqTypeCode,
    getProdDetail,
    updateMarketData,
    getBondUnmatch: get('/quote/v1/order'),
    getWizardData,
  },
  plate: codeTableModal,
  otherIndex: { getPlateChildByName: codeTableModal.getOtherIndexPlateChildByName },
  index: codeTableModal,
  wizard: codeTableModal,
  collect: favoriteMenus,
} satisfies Partial<MarketData>

/** Installs `zuf.api.fin` over the main process's market plugin and offers it to other pages. */
export function setFinProxy() {
  provideRecordPost((address, fields, isWrite) =>
    hqDataPost(address, fields, { fullUrl: true, paramsInBody: true, isWrite }),
  )
  live.provideLiveRequests({
    ...quote,
    whySilent,
    basicPanelSub: news.basicPanelSub,
    updateMarketData,
    findNewDays,
    cacheHqTypeCode,
  })
  const { subscribe, unSubscribe, initWebsocket } = live
  const own = { ...members, subscribe, unSubscribe, initWebsocket, getServerAddress }
  // A group found here hides the plugin's whole group of that name, since only the first name is
  // looked up: fin.cache has no initMarketSummary, though pluginFin.cache does. The plugin is read
  // at each access, not kept from the start.
  zuf.api.fin = new Proxy(own as unknown as MarketData, {
    get: (target, name) =>
      Reflect.get(name in target ? target : zuf.api.pluginFin, name) as unknown,
  })
  // Where registration is not confirmed, a message is logged and the proxy stays in place for this
  // page.
  if (zuf.api.bridge.registerZufApis('api.fin')) return
  console.error('[A] 注册宿主失败:', 'api.fin')
}
