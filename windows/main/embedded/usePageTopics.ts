/*
 * Connects the topics that embedded pages publish with the code of the main window that serves
 * them. Requests to open something go to `openForPage`, news of article windows goes through the
 * order kept in `jumps/order`, and quote subscriptions go through two relays whose answers return
 * to the home page as events. It is called once in the scope that is to own the subscriptions.
 */
import { fromJsonText } from '@/contract/kinds'
import { getSubscribeSnapshot, type PageSnapshot } from '@/app_shell/embedded/homeQuotes'
import { marketQuoteEventToHomePage, quoteEventToHomePage } from '@/app_shell/embedded/pages'
import { beginArticle, isArticlePast } from '@/app_shell/jumps/order'
import { createRelay } from '@/app_shell/embedded/relay'
import { zuf } from '@/app_shell/zuf'
import { ownWindow } from '../../auxiliary/ownWindow'
import { useTopics } from '../topics/useTopics'
import { openForPage } from './openForPage'

async function shareVersion() {
  const { platform, tool } = zuf.api
  await platform.setParam({ key: 'AppVersion', value: await tool.getVersion() })
}

/** What embedded pages ask of the terminal around them. */
export function usePageTopics() {
  // Not awaited, so the topics below are heard without waiting for the version.
  void shareVersion()
  const relayStocks = createRelay((keys) =>
    getSubscribeSnapshot(keys, (page: PageSnapshot) => quoteEventToHomePage(page)),
  )
  const relayMarkets = createRelay((data) =>
    zuf.api.fin.subscribe({ data }, marketQuoteEventToHomePage),
  )
  useTopics({
    webviewOpenPage: openForPage,
    'im/openShare'(share) {
      // The share arrives as JSON text and takes the same way as a direct request, with the same
      // check of the user's functions.
      openForPage(fromJsonText(share))
      // On a small screen the chat covers what it has opened.
      void ownWindow.raise()
    },
    'newWindow/asked': ({ url }) => beginArticle(url),
    // What its user has asked for since stays in front.
    'newWindow/raised': ({ url }) => isArticlePast(url) && ownWindow.raise(),
    'im/copy': ({ type, data }) => zuf.api.tool.copyToClipboard(type, data),
    // The relay works on plain keys, so code and market are joined by a dot first.
    homePageOperateSubscribe: (stocks) =>
      relayStocks(stocks.map(({ ProdCode, MarketCode }) => `${ProdCode}.${MarketCode}`)),
    // No codes at all count as an empty list.
    homePageMarketQuoteSubscribe: (codes) => relayMarkets(codes ?? []),
  })
}
