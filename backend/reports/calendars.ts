import { dateIn, number, type Params } from '../http/call'
import type { ExRight } from '../market/history/exRights'
import { dayKind, listingIndex } from '../market/history/tradedDays'
import { fraction, hash, hashText } from '../market/random'
import { companyNameOf, type Security } from '../market/security'
import { calendarOf, dateOfDay, type Region } from '../market/time/calendar'
import { dayMeant } from '../market/time/clock'
import { aheadOfBeijing } from '../market/time/timeline'
import { companyName } from '../market/universe/names'
import { industries } from '../market/universe/sectors'
import type { QuoteSource } from '../quote/source'
import { dashed } from './indicators'

const dayOf = ({ market }: QuoteSource) => Math.floor(market.clock.now() / 86_400_000)

/** The index of today's trading day, or of the last one. */
const todayIndex = (source: QuoteSource) => calendarOf('china').indexAt(dayOf(source))

const dateOf = (dayIndex: number) => dashed(dateOfDay(calendarOf('china').days[dayIndex]!))

/** One company a trading day asks for subscriptions. None of them is listed yet, and each keeps its day. */
export const newShares = (source: QuoteSource) => () => {
  const today = todayIndex(source)
  const taken = new Set(source.market.universe.listedSoFar.map(({ name }) => name))
  const data = Array.from({ length: 6 }, (_, index) => {
    const dayIndex = today + 1 + index
    const own = hash(dayIndex, 91)
    const number = 900 + (dayIndex % 80)
    const issued = Math.round(2000 + fraction(own, 2) * 6000)
    return {
      zqdm: `688${number}`,
      zqjc: companyName(own, own % industries.length, taken),
      sgrq: dateOf(dayIndex),
      sgdm: `787${number}`,
      sgjg: (8 + fraction(own, 1) * 50).toFixed(2),
      sgsx: `${(Math.round(issued / 250) / 20).toFixed(2)}万股`,
      fxsl: `${issued}万股`,
    }
  })
  return { code: 200, data: { div1: [{ data }] } }
}

/** Trading days from a company's proposal to the day on which its share trades without the right. */
const PROPOSED_BEFORE = 20
const MOST_ENTRIES = 12

function rightText(right: ExRight): string {
  const cash = right.cash && `派${(right.cash * 10).toFixed(2)}元（含税）`
  const bonus = right.bonus && `送${right.bonus * 10}股`
  const issue = right.issue && `配${right.issue * 10}股`
  return `每10股${[bonus, issue, cash].filter(Boolean).join('')}`
}

type ShareEvent = (share: Security, dayIndex: number, source: QuoteSource) => string | undefined

const isSuspended = (share: Security, dayIndex: number) => dayKind(share, dayIndex) === 'suspended'

const exRightAfter =
  (days: number, write: (right: string) => string): ShareEvent =>
  (share, dayIndex, { market }) => {
    const right = market.closes.exRightOf(share, dayIndex + days)
    return right && write(rightText(right))
  }

/** Events by the keys of the calendar's sections. */
const shareEvents: Record<string, ShareEvent> = {
  div1_1: (share, day) =>
    isSuspended(share, day) && !isSuspended(share, day - 1) ? '重大事项，今起停牌' : undefined,
  div2: (share, day) =>
    isSuspended(share, day - 1) && !isSuspended(share, day) ? '刊登重要公告，今起复牌' : undefined,
  div4: exRightAfter(0, (right) => right),
  div5: exRightAfter(1, (right) => right),
  div7: exRightAfter(PROPOSED_BEFORE, (right) => `拟${right}`),
  div9: ({ seed }, day) =>
    hash(seed, day, 92) % 800 === 0 ? `召开本年第${1 + (seed % 4)}次临时股东大会` : undefined,
  div10: (share, day) => (listingIndex(share) === day ? '首次公开发行股票上市' : undefined),
}

/** What happens to shares on a day: the market's own suspensions and dividends, and meetings. */
export const shareCalendar = (source: QuoteSource) => (params: Params) => {
  const { universe, clock } = source.market
  const asked = dateIn(params, 'DateTime')
  const { days, indexAt } = calendarOf('china')
  const day = asked ? dayMeant(clock, asked) : dayOf(source)
  const dayIndex = indexAt(day)
  // Not always the day that was asked for, whose date an entry without one is shown under.
  const date = dateOf(dayIndex)
  const shares = days[dayIndex] === day ? ['XSHG', 'XSHE'].flatMap(universe.ofMarket) : []
  const sections = Object.entries(shareEvents).map(([key, eventOf]) => {
    const datas = []
    for (const share of shares) {
      const nr = share.region >= 0 && eventOf(share, dayIndex, source)
      if (nr) datas.push({ date, zqdm: share.code, zqjc: companyNameOf(share), nr })
      if (datas.length === MOST_ENTRIES) break
    }
    return [key, { datas }] as const
  })
  return { code: 200, data: Object.fromEntries(sections) }
}

/** Whether a coupon falls due behind one day and until another. What lasts a year at most pays at its end alone. */
function paysBetween({ bond: bondOf }: Security, after: number, until: number): boolean {
  const [, ...payDays] = bondOf!().payDays
  return payDays.length > 1 && payDays.some((day) => day > after && day <= until)
}

type BondEvent = (bond: Security, dayIndex: number) => boolean

const { days: bondDays } = calendarOf('china')

const bondEvents: [type: string, content: string, happens: BondEvent][] = [
  ['付息', '支付本期利息', (bond, day) => paysBetween(bond, bondDays[day - 1]!, bondDays[day]!)],
  ['登记', '债权登记日', (bond, day) => paysBetween(bond, bondDays[day]!, bondDays[day + 1]!)],
  [
    '评级',
    '披露跟踪评级结果',
    (bond, day) => hash(bond.seed, day, 93) % 250 === 0 && !!bond.bond!().rating,
  ],
]

/** Some bonds a working day for each sort of event, for five days. */
export const bondCalendar = (source: QuoteSource) => (params: Params) => {
  const bonds = source.market.universe.ofMarket('BONDCFES').filter(({ bond }) => bond)
  const today = todayIndex(source)
  const data = Array.from({ length: 5 }, (_, passed) => today + passed).flatMap((dayIndex) =>
    bondEvents.flatMap(([type, content, happens]) =>
      bonds
        .filter((bond) => happens(bond, dayIndex))
        .slice(0, 4)
        .map(({ gilCode, name }) => ({
          date: dateOf(dayIndex),
          secuCode: gilCode,
          secuName: name,
          content,
          type,
        })),
    ),
  )
  return { code: 200, data: data.slice(0, number(params, 'pageSize', 20)) }
}

/** When a figure is due: on a day of the month, a weekday (1 is Monday), or the nth one of a month. */
const monthly = (date: number) => (day: number) => dateOfDay(day) % 100 === date
const weekly = (weekday: number) => (day: number) => (day + 4) % 7 === weekday
const nth = (count: number, weekday: number) => (day: number) =>
  weekly(weekday)(day) && Math.ceil((dateOfDay(day) % 100) / 7) === count

/**
 * By country: the region on whose holidays a figure waits for the next working day, and a market that has the country's
 * clock.
 */
const publishers: Record<string, [region: Region, clock: string]> = {
  日本: ['world', 'GL-N225'],
  中国: ['china', 'XSHG'],
  德国: ['europe', 'GL-GDAXI'],
  英国: ['europe', 'GL-LDUN'],
  欧元区: ['europe', 'GL-GDAXI'],
  美国: ['america', 'XNYS'],
}

interface Figure {
  /** On its country's clock. */
  time: string
  country: string
  name: string
  usual: number
  unit: string
  isDue: (day: number) => boolean
  weight: number
}

const figure = (
  country: string,
  time: string,
  name: string,
  usual: number,
  unit: string,
  isDue: Figure['isDue'],
  weight: number,
): Figure => ({ country, time, name, usual, unit, isDue, weight })

const figures: Figure[] = [
  figure('日本', '08:30', '失业率', 2.5, '%', monthly(27), 1),
  figure('日本', '08:30', '核心CPI同比', 2.9, '%', nth(3, 5), 2),
  figure('日本', '08:30', '东京核心CPI同比', 2.6, '%', nth(4, 5), 2),
  figure('日本', '08:50', '服务业PPI同比', 2.7, '%', monthly(25), 1),
  figure('中国', '09:20', '中期借贷便利操作量', 4000, '亿元', monthly(25), 2),
  figure('中国', '09:30', '制造业PMI', 50.1, '', monthly(30), 3),
  figure('中国', '09:30', 'CPI同比', 0.6, '%', monthly(9), 3),
  figure('中国', '09:30', '规模以上工业企业利润同比', 2.4, '%', monthly(27), 2),
  figure('中国', '10:00', '社会消费品零售总额同比', 4.1, '%', monthly(15), 3),
  figure('中国', '11:00', '出口同比', 5.2, '%', monthly(7), 2),
  figure('中国', '16:00', 'M2同比', 7.9, '%', monthly(12), 2),
  figure('中国', '16:00', '外汇储备', 3.3, '万亿美元', monthly(7), 1),
  figure('德国', '08:00', '工业产出环比', 0.2, '%', monthly(8), 1),
  figure('德国', '10:00', 'IFO商业景气指数', 88.4, '', monthly(24), 2),
  figure('英国', '07:00', 'CPI同比', 2.8, '%', nth(3, 3), 2),
  figure('欧元区', '10:00', '制造业PMI初值', 49.6, '', monthly(21), 2),
  figure('欧元区', '11:00', 'CPI同比终值', 2.1, '%', monthly(17), 2),
  figure('美国', '08:30', '初请失业金人数', 22.4, '万', weekly(4), 2),
  figure('美国', '08:30', '非农就业人口变动', 12.5, '万', nth(1, 5), 3),
  figure('美国', '08:30', 'CPI同比', 2.7, '%', monthly(12), 3),
  figure('美国', '08:30', '零售销售环比', 0.3, '%', monthly(16), 2),
  figure('美国', '08:30', '耐用品订单环比', 0.5, '%', monthly(26), 2),
  figure('美国', '10:00', 'ISM制造业PMI', 49.2, '', monthly(1), 3),
  figure('美国', '10:00', '消费者信心指数', 98.7, '', nth(4, 2), 2),
  figure('美国', '10:30', 'EIA原油库存变动', -1.2, '百万桶', weekly(3), 1),
]

/** When a figure is out on Beijing's clock, which summer time moves. */
function beijingTime({ time, country }: Figure, date: number): string {
  const ahead = aheadOfBeijing(publishers[country]![1], date)
  return new Date(Date.parse(`1970-01-01T${time}Z`) - ahead * 60_000).toISOString().slice(11, 16)
}

/** The day for which a figure that comes today was due: what fell on a day of rest comes on the next working day. */
function dueDayOf({ country, isDue }: Figure, today: number): number | undefined {
  const { days, indexAt } = calendarOf(publishers[country]![0])
  const index = indexAt(today)
  if (days[index] !== today) return undefined
  for (let day = today; day > days[index - 1]!; day--) if (isDue(day)) return day
  return undefined
}

function dueDayBefore({ isDue }: Figure, day: number): number {
  do day--
  while (!isDue(day))
  return day
}

/** The figures of a day. Each keeps its value, which the next one names as the one before. */
export const economicCalendar = (source: QuoteSource) => () => {
  const today = dayOf(source)
  const now = new Date(source.market.clock.now()).toISOString().slice(11, 16)
  const data = figures.flatMap((one) => {
    const due = dueDayOf(one, today)
    if (due === undefined) return []
    const { country, name, usual, unit, weight } = one
    const time = beijingTime(one, dateOfDay(today))
    const valueOf = (day: number, surprise = 0) => {
      const own = hash(hashText(country + name), day)
      const reach = Math.max(0.4, Math.abs(usual) / 25)
      return (
        (usual + (fraction(own, 1) - 0.5 + surprise * (fraction(own, 2) - 0.5)) * reach).toFixed(
          1,
        ) + unit
      )
    }
    return {
      date: dashed(dateOfDay(today)),
      time,
      country,
      indexName: name,
      preValue: valueOf(dueDayBefore(one, due)),
      predictValue: valueOf(due, 0.4),
      publishValue: time <= now ? valueOf(due) : '',
      importance: '★'.repeat(weight),
    }
  })
  return { code: 200, data: data.sort((a, b) => (a.time < b.time ? -1 : Number(a.time > b.time))) }
}
