import { number, text, type Call, type Params } from '../http/call'
import { hash, hashText, pick, fraction } from '../market/random'
import { AssetClass, assetClassOf, type Security } from '../market/security'
import { growthOf } from '../market/shares'
import { calendarOf } from '../market/time/calendar'
import { industries } from '../market/universe/sectors'
import type { QuoteSource } from '../quote/source'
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

export type Kind = 'news' | 'bulletin' | 'research'

type Headline = (name: string, own: number, about: Security) => string

const part = (own: number, salt: number) => fraction(own, salt)

const projects = ['研发中心', '数据中心', '区域总部', '培训基地']

const headlines: Record<Kind, Headline[]> = {
  news: [
    (name, own) =>
      `${name}：拟投资${Math.ceil(part(own, 1) * 40)}亿元建设${pick(projects, part(own, 2))}`,
    (name, own) => `${name}获${3 + Math.floor(part(own, 3) * 60)}家机构调研，主营业务成关注焦点`,
    (name, own, about) => {
      const { revenue, operating, profit } = growthOf(about)
      const told = { 主营业务收入: revenue, 营业利润: operating, 净利润: profit }
      const [what, growth] = pick(Object.entries(told), part(own, 4))
      return `${name}：${what}同比${growth < 0 ? '下降' : '增长'}${Math.abs(growth)}%`
    },
    (name, _, { industry }) => `${industries[industry] ?? '美股'}行业景气回升，${name}受机构关注`,
    (name, own) => `${name}与${2 + Math.floor(part(own, 14) * 7)}家客户签订框架协议`,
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
    (name, _, about) => `${name}：盈利能力${growthOf(about).profit < 0 ? '承压' : '持续改善'}`,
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

/** Minutes between two items of one kind. */
const spacing: Record<Kind, number> = { news: 7, bulletin: 45, research: 90 }

const [MINUTE, DAY] = [60_000, 86_400_000]

/** Between which minutes of a day each kind is published. Companies and brokers rest on the exchanges' holidays. */
const deskHours: Record<Kind, [from: number, until: number, everyDay?: boolean]> = {
  news: [390, 1410, true],
  bulletin: [420, 1320],
  research: [450, 1200],
}

/** Counts the time in which a kind is published, and finds the moment at which so much of it had passed. */
function deskOf(kind: Kind) {
  const [from, until, everyDay] = deskHours[kind]
  const length = (until - from) * MINUTE
  const { days, indexAt } = calendarOf('china')
  return {
    passedAt(time: number) {
      const day = Math.floor(time / DAY)
      const dayIndex = everyDay ? day : indexAt(day)
      const isOpen = everyDay || days[dayIndex] === day
      const ofDay = time - day * DAY - from * MINUTE
      return dayIndex * length + (isOpen ? Math.max(0, Math.min(length, ofDay)) : length)
    },
    momentAfter(passed: number) {
      const dayIndex = Math.floor(passed / length)
      return (
        (everyDay ? dayIndex : days[dayIndex]!) * DAY + from * MINUTE + passed - dayIndex * length
      )
    },
  }
}

/** In turn, so that no two neighbours read alike. */
const headlineOf = (lines: Headline[], slot: number) => lines[slot % lines.length] ?? lines[0]!

const timeText = (time: number) => new Date(time).toISOString().slice(0, 19).replace('T', ' ')

/** Pages that are not the news site's own. */
const articleAddress = (id: string, call?: Call) =>
  `http://${call?.headers.host ?? 'localhost'}/web/press/?id=${encodeURIComponent(id)}`

/** The broker whose reports every user may read. */
const OPEN_BROKER = 'R01'

const reportFields = (id: string, title: string, seed: number): Partial<Item> => ({
  researchId: id,
  researchUrl: id,
  orgCode: pick([OPEN_BROKER, 'R02'], part(seed, 10)),
  source: part(seed, 11) < 0.25 ? 'BR' : 'JY',
  rate: title.includes('增持')
    ? ['增持']
    : pick([['买入'], ['增持'], ['中性'], []], part(seed, 12)),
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

/** What had been published when the market's clock stood there, newest first. */
function itemsOf(
  source: QuoteSource,
  kind: Kind,
  params: Params,
  count: number,
  skip: number,
  call?: Call,
): Item[] {
  const { universe, clock } = source.market
  const subject = universe.byGilCode.get(text(params, 'gilCode'))
  const own = subject && assetClassOf(subject) === AssetClass.Share ? subject : undefined
  // Only companies announce anything, and are researched.
  if (subject && !own && kind !== 'news') return []
  const shares = universe.ofMarket('XSHG.ESA.M')
  const asked = subject
    ? topicsOf(subject)
    : text(params, 'categoryCode') || text(params, 'categoryId')
  const category = !own && isCategory(asked) ? asked : ''
  // One company is not in the news every few minutes, and only a ticker's category is.
  const rarity = own ? 60 : category && !category.endsWith('_fast') ? 3 : 1
  const step = spacing[kind] * MINUTE * rarity
  const desk = deskOf(kind)
  const isListed = own || category
  const seedOf = (slot: number) => hash(slot, kind.length, own?.seed ?? 0)
  // No two categories keep the same hours.
  const authorOf = (slot: number) =>
    category ? hash(seedOf(slot), hashText(category)) : seedOf(slot)
  const publishedAfter = (slot: number) =>
    (slot - (isListed ? part(authorOf(slot), 13) / 2 : 0)) * step
  const passed = desk.passedAt(clock.now())
  const next = Math.floor(passed / step) + 1
  const newest = publishedAfter(next) <= passed ? next : next - 1
  return Array.from({ length: count }, (_, index) => {
    const slot = newest - skip - index
    const seed = seedOf(slot)
    const about: Security = own ?? shares[seed % shares.length]!
    const author = authorOf(slot)
    const infoSource =
      kind === 'bulletin'
        ? (exchanges[about.market] ?? '香港交易所')
        : pick(sources[kind], part(author, 8))
    const id = [kind, slot, about.index, own ? 1 : category || 0].join('-')
    const title = titleOf(source, id)
    const published = timeText(desk.momentAfter(publishedAfter(slot)))
    const [date = '', time = ''] = published.split(' ')
    const external = kind === 'news' && !!isListed && part(seed, 9) < 0.2
    return {
      id,
      title,
      publishDate: isListed ? (timeText(clock.now()).startsWith(date) ? time : date) : published,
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
  const dataList = itemsOf(source, kind, params, pageSize, (pageNo - 1) * pageSize, call)
  return { code: 200, data: { dataList, found: 1000 } }
}

/** Every fifth headline comes from a site of the press, for which a page of this server stands. */
export const marquee = (source: QuoteSource) => (params: Params, call: Call) => ({
  code: 200,
  data: itemsOf(source, 'news', {}, number(params, 'pagesize', 10), 0).map((item) => {
    const external = Number(item.id.split('-')[1]) % 5 === 0
    const url = external ? articleAddress(item.id, call) : ''
    return { ...item, publishDate: item.publishDate.slice(0, 16), external, url }
  }),
})

/** An id says all that its title is made of: the page that shows the item finds it again. */
export function titleOf(source: QuoteSource, id: string): string {
  const [kind, slot, index, list = ''] = id.split('-')
  const about = source.market.universe.all[Number(index)]
  const lines = headlines[kind as Kind]
  if (!about || !lines) return '资讯'
  const seed = hash(Number(slot), kind!.length, list === '1' ? about.seed : 0)
  if (isCategory(list)) return topicHeadline(list, Number(slot), seed)
  return headlineOf(lines, Number(slot))(about.name, seed, about)
}
