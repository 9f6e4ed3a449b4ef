/*
 * Binds the paths of the report services to the functions that answer them. Most handlers are
 * built once from the quote source and then receive the parameters of a call; the table of paths
 * is turned into routes that run with the clock held and behind the guard for signed requests.
 * Lookups by a bare share code go through one helper, so they agree on which market wins.
 */
import type { Guards } from '../account/guards'
import { text, type Call, type Params } from '../http/call'
import { guarded, type Route } from '../http/routes'
import type { Security } from '../market/security'
import { industries } from '../market/universe/sectors'
import type { QuoteSource } from '../quote/source'
import { ratiosOf } from './accounts'
import { bondCalendar, economicCalendar, newShares, shareCalendar } from './calendars'
import { chartDataRoutes } from './chartData'
import { prepareRanking } from './funds/ranking'
import { goodsOfShare } from './goods'
import { checkReport, listNews, marquee } from './news'
import type { Notices } from './notices'
import { answerReport } from './queries'
import { searchSecurities } from './search'

/** The share that bears a code without its market. */
function shareOf({ market }: QuoteSource, code: string): Security | undefined {
  // The order decides when several markets know the code: the first entry that has shares is
  // taken, and one with none is passed over.
  const keys = ['XSHG', 'XSHE', 'NEEQ', 'XHKG-M', 'XHKG-G'].map((mic) => `${code}.${mic}`)
  return keys.map((key) => market.universe.find(key)).find((security) => security?.shares)
}

const dataFlags = (source: QuoteSource) => (params: Params) => {
  const share = shareOf(source, text(params, 'securitiesCode'))
  // An unknown code sets both flags to false.
  return {
    code: 200,
    data: { basicFlag: share !== undefined, hkFlag: share?.market.startsWith('XHKG') ?? false },
  }
}

/** The company's industry and its indicators, for the last quarter and the last year. */
const baseInfo = (source: QuoteSource) => (params: Params) => {
  const security = shareOf(source, text(params, 'securitiesCode'))
  // An unknown share is still a success, with null in place of its data.
  if (!security) return { code: 200, data: null }
  const industry = industries[security.industry] ?? ''
  return {
    code: 200,
    data: {
      industry,
      standardIndustry: industry,
      mainBusiness: `${industry}相关产品的研发、生产与销售`,
      ...ratiosOf({ source, security }),
    },
  }
}

/** The path ends in the code of a share. */
const relatedGoods =
  (source: QuoteSource) =>
  (_: Params, { path }: Call) => {
    // For a path ending in /600000 the code is 600000; the parameters play no part.
    const share = shareOf(source, path.split('/').at(-1)!)
    return { code: 200, data: { data: share ? goodsOfShare(source, share) : [] } }
  }

export function reportRoutes(source: QuoteSource, guards: Guards, notices: Notices): Route[] {
  async function report(params: Params) {
    // Has to finish before the answer is read, which happens in one synchronous step.
    await prepareRanking(source, params)
    // The hold around the route ends when this function first awaits and hands back its promise,
    // so the answer needs a hold of its own.
    return source.market.clock.hold(() => answerReport(source, params))
  }

  // Entries that call a function with the source do so once, when the routes are built; those with
  // an arrow run it for the call. Several paths share one answer.
  const answers: Record<string, (params: Params, call: Call) => unknown> = {
    '/report/query': report,
    '/http-report/query': report,
    '/webservice/keyghost/service': (params) => searchSecurities(source, params),
    '/webservice/keyghost/service/customize': (params) => searchSecurities(source, params),
    '/queryservice/news/marquee/json': marquee(source),
    '/queryservice/news/list/f9': listNews(source, 'news'),
    '/queryservice/latest/news/list': listNews(source, 'news'),
    '/queryservice/bulletin/list/f9': listNews(source, 'bulletin'),
    '/queryservice/research/list/f9': listNews(source, 'research'),
    '/queryservice/news/remind/history': notices.history,
    '/queryservice/whitelist/check': checkReport,
    '/webservice/calendar/stockcal/mrts': shareCalendar(source),
    '/webservice/calendar/bondcal/aggregate/data': bondCalendar(source),
    '/webservice/calendar/macro/type/day': economicCalendar(source),
    '/webservice/stockcenter/newstock/xgssyl': newShares(source),
    '/webservice/webf5/mbq/f5Price/stockFlag': dataFlags(source),
    '/webservice/webf5/mbq/f5Price/getBasicInfo': baseInfo(source),
    '/webservice/webf9/mbq/quotations/forward/getCommodityInfoBySecuCode/': relatedGoods(source),
  }

  const routes = Object.entries(answers).map(([path, answer]) => ({
    path,
    // A path added to the table above gets the held clock here and the guard below without further
    // work.
    answer: (call: Call) => source.market.clock.hold(() => answer(call.params, call)),
  }))
  return [...guarded(guards.signed, routes), ...chartDataRoutes(source)]
}
