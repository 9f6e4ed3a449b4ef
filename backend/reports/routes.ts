import type { Guards } from '../account/guards'
import { text, type Call, type Params } from '../http/call'
import { guarded, type Route } from '../http/routes'
import type { Security } from '../market/security'
import { industries } from '../market/universe/sectors'
import type { QuoteSource } from '../quote/source'
import { indicatorValue } from './indicators'
import { bondCalendar, economicCalendar, listNews, marquee, newShares, shareCalendar } from './news'
import type { Notices } from './notices'
import { answerQuery } from './queries'
import { searchSecurities } from './search'

/** The share that bears a code without its market. */
function shareOf({ market }: QuoteSource, code: string): Security | undefined {
  const keys = ['XSHG', 'XSHE', 'NEEQ', 'XHKG-M', 'XHKG-G'].map((mic) => `${code}.${mic}`)
  return keys.map((key) => market.universe.find(key)).find((security) => security?.shares)
}

const dataFlags = (source: QuoteSource) => (params: Params) => {
  const share = shareOf(source, text(params, 'securitiesCode'))
  return {
    code: 200,
    data: { basicFlag: share !== undefined, hkFlag: share?.market.startsWith('XHKG') ?? false },
  }
}

/** The company's industry and its indicators, for the last quarter and the last year. */
const baseInfo = (source: QuoteSource) => (params: Params) => {
  const security = shareOf(source, text(params, 'securitiesCode'))
  if (!security) return { code: 200, data: null }
  const industry = industries[security.industry] ?? ''
  const value = (id: string) => indicatorValue(id, { source, security })
  const year = Math.floor(source.market.moment(security).date / 10_000)
  return {
    code: 200,
    data: {
      industry,
      standardIndustry: industry,
      mainBusiness: `${industry}相关产品的研发、生产与销售`,
      quarter: `${year}Q3`,
      year: String(year - 1),
      roenewest: value('9417'),
      roeannual: value('9417'),
      roanewest: value('22636'),
      roaannual: value('22636'),
      assetliabilityrationewest: value('22833'),
      assetliabilityratioannual: value('22833'),
      netsalesratenewest: value('22616'),
      netsalesrateannual: value('22616'),
    },
  }
}

export function reportRoutes(source: QuoteSource, guards: Guards, notices: Notices): Route[] {
  const answers: Record<string, (params: Params, call: Call) => unknown> = {
    '/report/query': (params) => answerQuery(source, params),
    '/http-report/query': (params) => answerQuery(source, params),
    '/webservice/keyghost/service': (params) => searchSecurities(source, params),
    '/webservice/keyghost/service/customize': (params) => searchSecurities(source, params),
    '/queryservice/news/marquee/json': marquee(source),
    '/queryservice/news/list/f9': listNews(source, 'news'),
    '/queryservice/latest/news/list': listNews(source, 'news'),
    '/queryservice/bulletin/list/f9': listNews(source, 'bulletin'),
    '/queryservice/research/list/f9': listNews(source, 'research'),
    '/queryservice/news/remind/history': notices.history,
    '/queryservice/whitelist/check': () => ({
      code: 200,
      data: { isWhitelist: false, citicsResearchUrl: '' },
    }),
    '/webservice/calendar/stockcal/mrts': shareCalendar(source),
    '/webservice/calendar/bondcal/aggregate/data': bondCalendar(source),
    '/webservice/calendar/macro/type/day': economicCalendar(source),
    '/webservice/stockcenter/newstock/xgssyl': newShares(source),
    '/webservice/webf5/mbq/f5Price/stockFlag': dataFlags(source),
    '/webservice/webf5/mbq/f5Price/getBasicInfo': baseInfo(source),
    // Everything below names a share; few of them have commodities behind them.
    '/webservice/webf9/mbq/quotations/forward/getCommodityInfoBySecuCode/': () => ({
      code: 200,
      data: { data: [] },
    }),
  }

  const routes = Object.entries(answers).map(([path, answer]) => ({
    path,
    answer: (call: Call) => source.market.clock.hold(() => answer(call.params, call)),
  }))
  return guarded(guards.signed, routes)
}
