import { text, type Params } from '../http/call'
import { html, type Route } from '../http/routes'
import type { QuoteSource } from '../quote/source'
import { page } from './frame'
import { homePage, newsPage, researchContent, researchFrame } from './market'
import { agreement, policy } from './texts'

/** A detail page, too, names its item behind "#". */
const detailFrame = page(
  '资讯',
  `<div id="content"></div>
   <script>
     const id = new URLSearchParams(location.hash.split('?')[1]).get('id') ?? ''
     fetch('/web/information/content?id=' + encodeURIComponent(id))
       .then((answer) => answer.text())
       .then((text) => { document.getElementById('content').innerHTML = text })
   </script>`,
)

/** A page for functions that only need to open. */
const plain = page('功能页面', '<h1>功能页面</h1><p>此功能由服务端页面提供。</p>')

export function pageRoutes(source: QuoteSource): Route[] {
  const pages: Record<string, (params: Params) => string> = {
    '/web/web/agreement.html': () => agreement,
    '/web/web/policy.html': () => policy,
    '/web/home': (params) => homePage(source, params),
    '/web/research/': researchFrame,
    '/web/research/content': (params) => researchContent(source, params),
    '/web/information/': () => detailFrame,
    '/web/information/content': (params) => newsPage(source, text(params, 'id')),
    '/web/press/': (params) => page('财经媒体', newsPage(source, text(params, 'id'))),
    '/web/page/': () => plain,
    '/web/custom-home/': () => plain,
  }
  const routes = Object.entries(pages).map(([path, write]): Route => ({
    path,
    answer: ({ params }) => source.market.clock.hold(() => html(write(params))),
  }))
  // No update is waiting, and usage reports are read by nobody.
  return [
    ...routes,
    { path: '/update/', answer: () => ({ version: '0.0.0' }) },
    { path: '/behavior', answer: () => ({ code: 200 }) },
  ]
}
