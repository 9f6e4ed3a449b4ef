/*
 * Maps web addresses to the functions that write their answers. The research and information pages
 * come as a frame and a content address: the frame's script reads the part behind "#", which a
 * browser does not send, and fetches the content with it. The home page fetches its quotes in the
 * same way. `pageRoutes` turns the table of writers into routes in one place and adds two fixed
 * answers that are not pages.
 */
import { text, type Params } from '../http/call'
import { html, type Route } from '../http/routes'
import type { QuoteSource } from '../quote/source'
import type { RecordStore } from '../records/store'
import type { Notices } from '../reports/notices'
import { chat } from './chat'
import { editors, tilesOf } from './editors'
import { feedback, feedbackAnswer } from './feedback'
import { page } from './frame'
import { frameRequests } from './frameRequests'
import { guide } from './guide'
import { homePage, homeQuotes, isDark, newsPage, noticePage } from './market'
import { researchContent, researchFrame } from './research'
import { agreement, policy } from './texts'

/** A detail page, too, names its item behind "#". */
const detailFrame = page(
  '资讯',
  `<div id="content"></div>
   <script>
     const asked = new URLSearchParams(location.hash.split('?')[1])
     const id = asked.get('id') ?? asked.get('researchId') ?? ''
     nativeActions('themeType', asked.get('themeType'))
     fetch('/web/information/content?id=' + encodeURIComponent(id))
       .then((answer) => answer.text())
       .then((text) => { document.getElementById('content').innerHTML = text })
   </script>`,
)

export function pageRoutes(source: QuoteSource, records: RecordStore, notices: Notices): Route[] {
  // The tiles are looked up again on each request, so a changed choice shows at the next renewal
  // of the quotes.
  const chosenTiles = (params: Params) => tilesOf(records, text(params, 'user'))
  const pages: Record<string, (params: Params) => string> = {
    '/web/web/agreement.html': () => agreement,
    '/web/web/policy.html': () => policy,
    '/web/home': (params) => homePage(source, params, chosenTiles(params)),
    '/web/home/quotes': (params) => homeQuotes(source, chosenTiles(params)),
    '/web/research/': researchFrame,
    '/web/research/content': (params) => researchContent(source, params),
    '/web/information/': () => detailFrame,
    '/web/information/content': (params) => {
      // Notices and news share this address, and a notice is looked for first. An id that no
      // notice has is taken for news.
      const id = text(params, 'id')
      const notice = notices.find(id)
      return notice ? noticePage(notice) : newsPage(source, id)
    },
    '/web/press/': (params) =>
      page('财经媒体', newsPage(source, text(params, 'id')), isDark(params)),
    '/web/page/2003': () => chat,
    '/web/page/2011': () => feedback,
    '/web/page/feedback': feedbackAnswer,
    '/web/page/10606': () => guide,
    '/web/frame-requests': () => frameRequests,
    '/web/custom-home/': () => editors(source),
  }
  const routes = Object.entries(pages).map(([path, write]): Route => ({
    path,
    // The writer runs inside the callback given to `hold`, so that all its reads of the market
    // happen there. Calling it earlier would move them out.
    answer: ({ params }) => source.market.clock.hold(() => html(write(params))),
  }))
  // No update is waiting, and usage reports are read by nobody.
  return [
    ...routes,
    { path: '/update/', answer: () => ({ version: '0.0.0' }) },
    { path: '/behavior', answer: () => ({ code: 200 }) },
  ]
}
