/*
 * Wires a page to its market data: the fin proxy is set before `zuf.api.fin` is read, then the
 * look-ups are provided, and only after that do the stores restore and watch list requests get
 * answers.
 */
import { answerWatchListRequests } from '@/app_shell/records/watchListRequests'
import { useChartStore } from '@/app_shell/store/chart'
import { useCommonStore } from '@/app_shell/store/common'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { provideLookups } from '@/app_shell/utils/lookups'
import { zuf } from '@/app_shell/zuf'
import { setFinProxy } from './fin'

/** Gives a page its market data, and the page's shared functions their look-ups. */
export function installMarketData() {
  setFinProxy()
  const { cache, quote, plate } = zuf.api.fin
  provideLookups({
    // The stores are asked at each call, so the answers follow later changes.
    currentSecurity: () => useCommonStore().stockCodeKey,
    watchLists: () => useOptionalsStore().data,
    getProductList: (codes) => cache.getProductList([...codes]),
    getReal: quote.getReal,
    plate: plate as Parameters<typeof provideLookups>[0]['plate'],
  })
  useChartStore().restore()
  useCommonStore().restoreSimilarKline()
  answerWatchListRequests()
}
