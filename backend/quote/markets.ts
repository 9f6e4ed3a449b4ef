/*
 * Answers what terminals ask about markets: a summary with types, a detail with securities, the
 * holidays of the year and a plain list. Types come from three places, the category dictionary,
 * the families and the listed securities, and are merged by market. A market's date and rule
 * follow its first listed security, or its family when it lists none. Sections are looked up in
 * the shared trade rules, and the lookup tables are built once, when the module loads.
 */
import { gilCodeMap } from '@/dictionaries/codes/gilCodes'
import { goodsOrder } from '@/dictionaries/codes/goodsOrder'
import { marketCategories } from '@/dictionaries/market/categories'
import { marketOfTable } from '@/dictionaries/market/tableMarkets'
import type { Params } from '../http/call'
import { list, text } from '../http/call'
import { kinds } from '../market/kinds'
import type { Security } from '../market/security'
import { calendarOf } from '../market/time/calendar'
import { dateAt } from '../market/time/clock'
import { lateSection } from '../market/time/lateSession'
import { momentOf } from '../market/time/moments'
import { tradeRules, regionOf } from '../market/time/rules'
import { zoneOffset } from '../market/time/zones'
import type { QuoteSource } from './source'

/** All types that the terminal knows, by market. */
const typesByMarket = new Map<string, Set<string>>()
// A code is split at its first dot only, so "XBMM.SIRS.C" adds the type "SIRS.C" to the market
// "XBMM". A code without a dot still enters its market, with an empty set if nothing else names a
// type.
for (const code of marketCategories.flatMap(({ marketCodes }) => marketCodes)) {
  const dot = code.indexOf('.')
  const market = dot < 0 ? code : code.slice(0, dot)
  const types = typesByMarket.get(market) ?? new Set()
  if (dot > 0) types.add(code.slice(dot + 1))
  typesByMarket.set(market, types)
}

/**
 * Later keys win, so the names written out here replace those that the goods order gives for the
 * same type. A value there may be one type or a list of them, hence the flat().
 */
const typeNames: Record<string, string> = {
  ...Object.fromEntries(
    goodsOrder.flatMap(({ orders }) =>
      orders.flatMap(({ value, name }) => [value].flat().map((type) => [type, name])),
    ),
  ),
  'ESA.M': '主板A股',
  'ESA.SMSE': '中小板',
  'ESA.GEM': '创业板',
  KSH: '科创板',
  ESB: 'B股',
  LXJJ: '北证A股',
  MRI: '指数',
  'EM.ETF': 'ETF基金',
  'EM.LOF': 'LOF基金',
  EU: '开放式基金',
  'CB.RET': 'REITs',
  'D.CCF': '可转债',
  'D.GBF': '国债',
  'D.CPF': '公司债',
  'D.REPO': '质押式回购',
  ES: '股票',
  SWHY2014: '行业板块',
  GN: '概念板块',
  DY: '地域板块',
  HSHY: '恒生行业',
}

/** The day and the rules that most securities of a market follow, also of one that lists none. */
function datesOf({ market: { universe, clock, moment } }: QuoteSource, market: string) {
  const [first] = universe.ofMarket(market)
  const family = universe.families.find((each) => each.market === market)
  // The choice falls from the first security's kind to that of the market's first family, then to
  // plain stock, so an unknown market still gets a rule and a date.
  const rule = tradeRules[(first?.kind ?? kinds[family?.kind ?? 'stock']).rule]
  return { date: (first ? moment(first) : momentOf(rule, clock.now())).date, rule }
}

export const marketName = (market: string) => gilCodeMap[market]?.name ?? market

/** A security of each type of a market. Some types are only those of records that accompany others. */
function examplesOf({ market: { universe } }: QuoteSource, market: string) {
  const examples = new Map<string, Security>()
  for (const security of universe.ofMarket(market))
    if (!examples.has(security.type)) examples.set(security.type, security)
  // Only the one example of each type is asked for its companions, not every security. They are
  // added after the listed ones and never displace them, so a type with listed members is
  // described by a member.
  const companions = [...examples.values()].flatMap(universe.companionsOf)
  for (const companion of companions)
    if (!examples.has(companion.type)) examples.set(companion.type, companion)
  return examples
}

function describeTypes(source: QuoteSource, market: string, date: number) {
  const { universe, moment } = source.market
  const examples = examplesOf(source, market)
  const families = universe.families.filter((family) => family.market === market)
  // Where two families of a market name the same type, the later one wins; a family without names
  // adds nothing.
  const ownNames: Record<string, string> = Object.assign(
    {},
    ...families.map((one) => one.typeNames),
  )
  // A set keeps the order of first insertion, so the dictionary's types lead, then those of
  // families, then those met only in examples, each once.
  const types = new Set([
    ...(typesByMarket.get(market) ?? []),
    ...Object.keys(ownNames),
    ...examples.keys(),
  ])
  return [...types].map((type) => {
    const example = examples.get(type)
    // A family that lists no member still has its types.
    const family = families.find(({ typeNames = {} }) => type in typeNames)
    // An example's own kind goes before the family's, and stock is the last resort. Four decimals
    // give a px_scale of 10000.
    const { decimals: px_precision, rule } = example?.kind ?? kinds[family?.kind ?? 'stock']
    return {
      hq_type_code: type,
      hq_type_name: ownNames[type] ?? typeNames[type] ?? type,
      init_date: example ? moment(example).date : date,
      px_precision,
      px_scale: 10 ** px_precision,
      trade_section_grp: tradeRules[rule].sections.map(({ open_time, close_time }) => ({
        opentime: open_time,
        closetime: close_time,
      })),
    }
  })
}

/** A market that has no securities here is answered all the same, without any. */
function describeMarket(source: QuoteSource, market: string) {
  const { date } = datesOf(source, market)
  return {
    finance_mic: market,
    finance_name: marketName(market),
    mic_abbr: gilCodeMap[market]?.marketCode ?? market,
    market_date: date,
    init_date: date,
    timezone: zoneOffset(market, dateAt(source.market.clock.now())),
    timezone_code: 'Asia/Shanghai',
    dst: 0,
    market_level: 1,
    market_delay_mins: 0,
    type_grp: describeTypes(source, market, date),
  }
}

export function summaryOf(source: QuoteSource, params: Params) {
  // Codes are cut to their market before rights are asked, so "XSHG.ESA" and "XSHG.KSH" both
  // become "XSHG" and the set below leaves one entry. The name as asked is written after the
  // spread because marketOfTable may have described the market under another one.
  const markets = list(params, 'en_finance_mic')
    .map((code) => code.split('.')[0]!)
    .filter((market) => !source.rights.refuses(market))
  return {
    data: {
      finance_mic_grp: [...new Set(markets)].map((finance_mic) => ({
        ...describeMarket(source, marketOfTable(finance_mic)),
        finance_mic,
      })),
    },
  }
}

/**
 * Lists the dictionary's markets, whether or not any security is listed there.
 */
export const allMarkets = (source: QuoteSource) => ({
  data: {
    finance_mic_grp: [...typesByMarket.keys()].map((market) => ({
      finance_mic: market,
      finance_name: marketName(market),
      timezone: zoneOffset(market, dateAt(source.market.clock.now())),
    })),
  },
})

/**
 * The id becomes a key beside those of the trade rules in the table below, so it has to differ
 * from all of them: of two equal ids the later entry would replace the earlier.
 */
const withLateSession = { id: 100, sections: [...tradeRules.share.sections, lateSection] }

/** Sections by rule and, inside, by the same rule again: so the terminal reads them. */
const sectionsByRule = Object.fromEntries(
  [...Object.values(tradeRules), withLateSession].map(({ id, sections }) => [
    id,
    { [id]: sections.map(({ open_time, close_time }) => ({ open_time, close_time })) },
  ]),
)

export function detailOf(source: QuoteSource, params: Params) {
  const market = marketOfTable(text(params, 'finance_mic'))
  const { date, rule } = datesOf(source, market)
  // Each product's trade_time_rule is an id to be looked up in trade_section_biz_grp, so both must
  // draw on the same rules.
  return {
    data: {
      finance_mic: market,
      finance_name: marketName(market),
      hq_market_date: date,
      trade_section_grp: rule.sections.map(({ open_time, close_time }) => ({
        open_time,
        close_time,
      })),
      trade_section_biz_grp: sectionsByRule,
      market_detail_prod_grp: source.market.universe.ofMarket(market).map((security) => ({
        prod_code: security.code,
        prod_name: security.name,
        hq_type_code: security.type,
        trade_time_rule: (security.kind.hasLateSession
          ? withLateSession
          : tradeRules[security.kind.rule]
        ).id,
        px_precision: security.kind.decimals,
      })),
    },
  }
}

export function holidaysOf(source: QuoteSource, params: Params) {
  // An empty parameter counts as absent, so the second name is tried and then Shanghai.
  const market = text(params, 'finance_mic') || text(params, 'en_finance_mic') || 'XSHG'
  const [first] = source.market.universe.ofMarket(market)
  // Dates are numbers such as 20261225, which divided by 10000 and floored gives 2026.
  const year = Math.floor(dateAt(source.market.clock.now()) / 10_000)
  const calendar = calendarOf(first ? regionOf(first) : 'china')
  return { data: { finance_mic: market, holiday: calendar.holidaysOf(year) } }
}
