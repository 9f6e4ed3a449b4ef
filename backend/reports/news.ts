import { number, text, type Call, type Params } from '../http/call'
import { reportsAt } from '../market/history/reporting'
import { fraction, pick } from '../market/random'
import { AssetClass, assetClassOf, companyNameOf, type Security } from '../market/security'
import { growthIn } from '../market/shares'
import { dateAt } from '../market/time/clock'
import { industries } from '../market/universe/sectors'
import type { QuoteSource } from '../quote/source'
import { isChosen, issuesOf, type Column, type Kind } from './newsDesk'
import { isCategory, topicHeadline } from './topics'

interface Item {
  id: string
  title: string
  /** "2026-12-25 10:21:00"; in the lists of a company or a category today's time, or else the date. */
  publishDate: string
  infoSource: string
  sourceName: string
  external: boolean
  url: string
  researchId?: string
  orgCode?: string
  researchUrl?: string
  /** "BR": a broker keeps the report, and shows it to its clients only. */
  source?: 'JY' | 'BR'
  rate?: string[]
}

/** A company's growth is that of the year whose reports are out when the item is. */
type Headline = (name: string, own: number, about: Security, year: number) => string

const projects = ['研发中心', '数据中心', '区域总部', '培训基地']

const headlines: Record<Kind, Headline[]> = {
  news: [
    (name, own) =>
      `${name}：拟投资${Math.ceil(fraction(own, 1) * 40)}亿元建设${pick(projects, fraction(own, 2))}`,
    (name, own) =>
      `${name}获${3 + Math.floor(fraction(own, 3) * 60)}家机构调研，主营业务成关注焦点`,
    (name, own, about, year) => {
      const { revenue, operating, profit } = growthIn(year, about)
      const told = { 主营业务收入: revenue, 营业利润: operating, 净利润: profit }
      const [what, growth] = pick(Object.entries(told), fraction(own, 4))
      return `${name}：${what}同比${growth < 0 ? '下降' : '增长'}${Math.abs(growth)}%`
    },
    (name, _, { industry }) => `${industries[industry] ?? '美股'}行业景气回升，${name}受机构关注`,
    (name, own) => `${name}与${2 + Math.floor(fraction(own, 14) * 7)}家客户签订框架协议`,
  ],
  bulletin: [
    (name) => `${name}：关于召开股东大会的通知`,
    (name) => `${name}：董事会决议公告`,
    (name) => `${name}：关于回购公司股份进展的公告`,
    (name) => `${name}：投资者关系活动记录表`,
  ],
  research: [
    (name) => `${name}深度报告：行业景气回升`,
    (name) => `${name}点评：业绩符合预期，维持增持评级`,
    (name, _, about, year) =>
      `${name}：盈利能力${growthIn(year, about).profit < 0 ? '承压' : '持续改善'}`,
  ],
}

const exchanges: Partial<Record<string, string>> = {
  XSHG: '上海证券交易所',
  XSHE: '深圳证券交易所',
  NEEQ: '北京证券交易所',
}

const sources = {
  news: ['财经快讯', '市场观察', '证券时讯'],
  research: ['东海研究', '长江研究', '华南研究'],
}

/** Headlines take turns, so that no two neighbours read alike. */
const headlineOf = (lines: Headline[], slot: number) => lines[slot % lines.length] ?? lines[0]!

const timeText = (time: number) => new Date(time).toISOString().slice(0, 19).replace('T', ' ')

/** Pages that are not the news site's own. */
const articleAddress = (id: string, call?: Call) =>
  `${call?.origin ?? 'http://localhost'}/web/press/?id=${encodeURIComponent(id)}`

/** The broker whose reports every user may read. */
const OPEN_BROKER = 'R01'

const reportFields = (id: string, title: string, seed: number): Partial<Item> => ({
  researchId: id,
  researchUrl: id,
  orgCode: pick([OPEN_BROKER, 'R02'], fraction(seed, 10)),
  source: fraction(seed, 11) < 0.25 ? 'BR' : 'JY',
  rate: title.includes('增持')
    ? ['增持']
    : pick([['买入'], ['增持'], ['中性'], []], fraction(seed, 12)),
})

export function checkReport(params: Params, call: Call) {
  const isWhitelist = text(params, 'orgCode') === OPEN_BROKER
  const citicsResearchUrl = isWhitelist ? articleAddress(text(params, 'researchUrl'), call) : ''
  return { code: 200, data: { isWhitelist, citicsResearchUrl } }
}

/** What the news of other securities are about, by their class. */
const topicsOfClass: Partial<Record<number, string>> = {
  [AssetClass.Fund]: 'material_fund',
  [AssetClass.Index]: 'material_stock_hs',
  [AssetClass.Bond]: 'material_bond',
  [AssetClass.Future]: 'material_future_global',
  [AssetClass.Option]: 'material_future_global',
}
const topicsOf = (security: Security) =>
  topicsOfClass[assetClassOf(security)] ?? 'material_foreign_all'

/** The list that is asked for; nothing of what is not published. */
function columnAsked({ market }: QuoteSource, kind: Kind, params: Params): Column | undefined {
  const subject = market.universe.byGilCode.get(text(params, 'gilCode'))
  const own = subject && assetClassOf(subject) === AssetClass.Share ? subject : undefined
  // Only companies announce anything, and are researched.
  if (subject && !own && kind !== 'news') return undefined
  const asked = subject
    ? topicsOf(subject)
    : text(params, 'categoryCode') || text(params, 'categoryId')
  return { kind, own, category: !own && isCategory(asked) ? asked : '' }
}

/** The items that a column has published so far, newest first. */
function itemsOf(
  source: QuoteSource,
  column: Column,
  { count, skip = 0 }: { count: number; skip?: number },
  call?: Call,
): Item[] {
  const { kind, own, category } = column
  const now = source.market.clock.now()
  const shares = source.market.universe.ofMarket('XSHG.ESA.M')
  const issues = issuesOf(column)
  const newest = issues.newestAt(now)
  return Array.from({ length: count }, (_, index) => {
    const slot = newest - skip - index
    const { seed, author, time } = issues.at(slot)
    const about: Security = own ?? shares[seed % shares.length]!
    const infoSource =
      kind === 'bulletin'
        ? (exchanges[about.market] ?? '香港交易所')
        : pick(sources[kind], fraction(author, 8))
    const id = [kind, slot, about.id, own ? 1 : category || 0].join('-')
    const title = titleOf(source, id)
    const published = timeText(time)
    const [date = '', ofDay = ''] = published.split(' ')
    const external = kind === 'news' && isChosen(column) && fraction(seed, 9) < 0.2
    return {
      id,
      title,
      publishDate: isChosen(column) ? (timeText(now).startsWith(date) ? ofDay : date) : published,
      infoSource,
      sourceName: infoSource,
      external,
      url: external ? articleAddress(id, call) : '',
      ...(kind === 'research' && reportFields(id, title, seed)),
    }
  })
}

export const listNews = (source: QuoteSource, kind: Kind) => (params: Params, call?: Call) => {
  const pageSize = number(params, 'pageSize', 20)
  const pageNo = number(params, 'pageNo', 1)
  const column = columnAsked(source, kind, params)
  const page = { count: pageSize, skip: (pageNo - 1) * pageSize }
  const dataList = column ? itemsOf(source, column, page, call) : []
  return { code: 200, data: { dataList, found: 1000 } }
}

const everything: Column = { kind: 'news', category: '' }

/** Every fifth headline comes from a site of the press, for which a page of this server stands. */
export const marquee = (source: QuoteSource) => (params: Params, call: Call) => ({
  code: 200,
  data: itemsOf(source, everything, { count: number(params, 'pagesize', 10) }).map((item) => {
    const external = Number(item.id.split('-')[1]) % 5 === 0
    const url = external ? articleAddress(item.id, call) : ''
    return { ...item, publishDate: item.publishDate.slice(0, 16), external, url }
  }),
})

/** An id says all that its title is made of: the page that shows the item finds it again. */
export function titleOf(source: QuoteSource, id: string): string {
  const [kind, slot, subject, list = ''] = id.split('-')
  const about = source.market.universe.byId.get(subject!)
  const lines = headlines[kind as Kind]
  if (!about || !lines) return '资讯'
  const column = { kind: kind as Kind, own: list === '1' ? about : undefined, category: '' }
  const { seed, time } = issuesOf(column).at(Number(slot))
  if (isCategory(list)) return topicHeadline(list, Number(slot), seed)
  const { year } = reportsAt(dateAt(time))
  return headlineOf(lines, Number(slot))(companyNameOf(about), seed, about, year)
}
