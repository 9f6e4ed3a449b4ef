import { number, text, type Call, type Params } from '../http/call'
import { calendarOf, dateOfDay } from '../market/time/calendar'
import { hash, hashText, pick, fraction } from '../market/random'
import { AssetClass, assetClassOf, type Security } from '../market/security'
import { companyName } from '../market/universe/names'
import { industries } from '../market/universe/sectors'
import type { QuoteSource } from '../quote/source'
import { dashed } from './indicators'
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

type Headline = (name: string, own: number, industry: string) => string

const part = (own: number, salt: number) => fraction(own, salt)

const projects = ['研发中心', '数据中心', '区域总部', '培训基地']

const headlines: Record<Kind, Headline[]> = {
  news: [
    (name, own) =>
      `${name}：拟投资${Math.ceil(part(own, 1) * 40)}亿元建设${pick(projects, part(own, 2))}`,
    (name, own) => `${name}获${3 + Math.floor(part(own, 3) * 60)}家机构调研，主营业务成关注焦点`,
    (name, own) => `${name}：主营业务收入同比增长${Math.ceil(part(own, 4) * 60)}%`,
    (name, _, industry) => `${industry}板块异动，${name}成交活跃`,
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
    (name) => `${name}：盈利能力持续改善`,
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
  const step = spacing[kind] * 60_000 * rarity
  const newest = Math.floor(clock.now() / step)
  return Array.from({ length: count }, (_, place) => {
    const slot = newest - skip - place
    const seed = hash(slot, kind.length, own?.seed ?? 0)
    const about: Security = own ?? shares[seed % shares.length]!
    // No two categories keep the same hours.
    const desk = category ? hash(seed, hashText(category)) : seed
    const infoSource =
      kind === 'bulletin'
        ? (exchanges[about.market] ?? '香港交易所')
        : pick(sources[kind], part(desk, 8))
    const id = [kind, slot, about.index, own ? 1 : category || 0].join('-')
    const title = titleOf(source, id)
    const isListed = own || category
    const published = timeText((slot - (isListed ? part(desk, 13) / 2 : 0)) * step)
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
  return headlineOf(lines, Number(slot))(about.name, seed, industries[about.industry] ?? '美股')
}

const dayOf = ({ market }: QuoteSource) => Math.floor(market.clock.now() / 86_400_000)

/** The place of today's trading day, or of the last one. */
const todayIndex = (source: QuoteSource) => calendarOf('china').indexAt(dayOf(source))

const dateOf = (dayIndex: number) => dashed(dateOfDay(calendarOf('china').days[dayIndex]!))

/** One company a trading day asks for subscriptions. None of them is listed yet, and each keeps its day. */
export const newShares = (source: QuoteSource) => () => {
  const today = todayIndex(source)
  const taken = new Set(source.market.universe.listedSoFar.map(({ name }) => name))
  const data = Array.from({ length: 6 }, (_, place) => {
    const dayIndex = today + 1 + place
    const own = hash(dayIndex, 91)
    const number = 900 + (dayIndex % 80)
    const issued = Math.round(2000 + part(own, 2) * 6000)
    return {
      zqdm: `688${number}`,
      zqjc: companyName(own, own % industries.length, taken),
      sgrq: dateOf(dayIndex),
      sgdm: `787${number}`,
      sgjg: (8 + part(own, 1) * 50).toFixed(2),
      sgsx: `${(Math.round(issued / 250) / 20).toFixed(2)}万股`,
      fxsl: `${issued}万股`,
    }
  })
  return { code: 200, data: { div1: [{ data }] } }
}

/** By the calendar's keys of its sections. */
const shareEvents: Record<string, (figure: number) => string> = {
  div2: () => '刊登重要公告，今起复牌',
  div5: (figure) => `每10股派${figure}元（含税）`,
  div7: (figure) => `拟每10股派${figure}元（含税）`,
  div8: (figure) => `${figure}00万股限售股上市流通`,
  div9: (figure) => `召开本年第${1 + (figure % 4)}次临时股东大会`,
}

/** What happens to shares on a day: dividends, meetings, new free float. */
export const shareCalendar = (source: QuoteSource) => () => {
  const shares = source.market.universe.ofMarket('XSHG.ESA.M')
  const today = dayOf(source)
  const sections = Object.entries(shareEvents).map(([key, write], salt) => {
    const datas = Array.from({ length: 2 + (hash(today, salt) % 5) }, (_, place) => {
      const own = hash(today, place, salt)
      const { code, name } = shares[own % shares.length]!
      return { zqdm: code, zqjc: name, nr: write(1 + (own % 9)) }
    })
    return [key, { datas }] as const
  })
  return { code: 200, data: Object.fromEntries(sections) }
}

const bondEvents = [
  ['付息', '支付本期利息'],
  ['评级', '披露跟踪评级结果'],
  ['登记', '债权登记日'],
]

/** Twelve bonds a working day, for five of them. */
export const bondCalendar = (source: QuoteSource) => (params: Params) => {
  const bonds = source.market.universe.ofMarket('BONDCFES').filter(({ bond }) => bond)
  const today = todayIndex(source)
  const data = Array.from({ length: Math.min(60, number(params, 'pageSize', 20)) }, (_, place) => {
    const date = dateOf(today + Math.floor(place / 12))
    const own = hash(hashText(date), place % 12)
    const { gilCode, name } = bonds[own % bonds.length]!
    const [type, content] = pick(bondEvents, part(own, 1))
    return { date, secuCode: gilCode, secuName: name, content, type }
  })
  return { code: 200, data }
}

const figures: [time: string, country: string, name: string, value: number, unit: string][] = [
  ['09:30', '中国', '制造业PMI', 50.3, ''],
  ['09:30', '中国', 'CPI同比', 0.6, '%'],
  ['15:00', '德国', '工业产出环比', 0.2, '%'],
  ['17:00', '欧元区', 'CPI同比终值', 2.2, '%'],
  ['21:30', '美国', '初请失业金人数', 21.9, '万'],
  ['23:00', '美国', '消费者信心指数', 104.7, ''],
]

/** A figure is published at its time, a little beside its forecast and the one before. */
export const economicCalendar = (source: QuoteSource) => () => {
  const date = dashed(dateOfDay(dayOf(source)))
  const now = new Date(source.market.clock.now()).toISOString().slice(11, 16)
  const data = figures.map(([time, country, indexName, usual, unit], place) => {
    const own = hash(hashText(date), place)
    const value = (salt: number) =>
      (usual + (part(own, salt) - 0.5) * Math.max(0.4, usual / 40)).toFixed(1) + unit
    return {
      date,
      time,
      country,
      indexName,
      preValue: value(1),
      predictValue: value(2),
      publishValue: time <= now ? value(3) : '',
      importance: '★'.repeat(3 - (place % 3)),
    }
  })
  return { code: 200, data }
}
