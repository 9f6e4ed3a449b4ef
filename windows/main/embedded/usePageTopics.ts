import { fromJsonText } from '@/contract/kinds'
import { getSubscribeSnapshot, type PageSnapshot } from '@/app_shell/embedded/homeQuotes'
import { marketQuoteEventToHomePage, quoteEventToHomePage } from '@/app_shell/embedded/pages'
import { log } from '@/app_shell/utils/commonUtils'
import { zuf } from '@/app_shell/zuf'
import { useTopics } from '../topics/useTopics'
import { openForPage } from './openForPage'

type Subscribe = (keys: string[]) => Promise<Record<string, number>>

/** Live quotes for the home page: each list of securities takes the place of the one before. */
function createRelay(subscribe: Subscribe) {
  let last: Promise<Record<string, number>> = Promise.resolve({})
  return (keys: string[]) => {
    last = last
      .then((slots) => {
        const data = Object.entries(slots).map(([code, subId]) => ({ code, subId }))
        if (data.length) zuf.api.fin.unSubscribe({ data })
        return keys.length ? subscribe(keys) : {}
      })
      .catch((error: Error) => {
        log(`The home page gets no quotes: ${error.message}`, 'error')
        return {}
      })
  }
}

async function shareVersion() {
  const { platform, tool } = zuf.api
  await platform.setParam({ key: 'AppVersion', value: await tool.getVersion() })
}

/** What embedded pages ask of the terminal around them. */
export function usePageTopics() {
  void shareVersion()
  const relayStocks = createRelay((keys) =>
    getSubscribeSnapshot(keys, (page: PageSnapshot) => quoteEventToHomePage(page)),
  )
  const relayMarkets = createRelay((data) =>
    zuf.api.fin.subscribe({ data }, marketQuoteEventToHomePage),
  )
  useTopics({
    webviewOpenPage: openForPage,
    'im/openShare': (share) => openForPage(fromJsonText(share)),
    'im/copy': ({ type, data }) => zuf.api.tool.copyToClipboard(type, data),
    homePageOperateSubscribe: (stocks) =>
      relayStocks(stocks.map(({ ProdCode, MarketCode }) => `${ProdCode}.${MarketCode}`)),
    homePageMarketQuoteSubscribe: (codes) => relayMarkets(codes ?? []),
  })
}
