/*
 * Defines the quote requests: members send parameters to a path and hand back the reply, many with
 * texts turned into figures or tables parsed into records. Builders such as get, getHistory and
 * report cover members that differ only in path and cleaning, and the others are written out.
 * Sorting translates field names and picks its path by the SortField, and the block requests share
 * those helpers. State is kept for exrights alone, whose replies stay in a map until a market
 * reset empties it.
 */
import type { SnapshotRecord } from '@/contract/security'
import type { DataBrowserReply, FieldsTable } from '@/contract/server'
import type {
  DataBrowserQuery,
  HistoryTable,
  QuoteRequests,
  SortField,
} from '@/contract/services/market'
import { zuf } from '@/app_shell/zuf'
import { isRecord } from '@/contract/kinds'
import { soundRecords } from '@/dictionaries/market/soundRecords'
import { toFigure } from '@/dictionaries/market/values'
import { soundReport } from '@/dictionaries/requests/soundReport'
import { type HistoryName, soundRecording, soundTable } from '../history/soundTable'
import {
  hqDataGet,
  hqDataGetOrPost,
  hqDataPost,
  type PostOptions,
  type RequestParameters,
} from '../http/client'
import { parseMembers, parseSnapshot } from '../live/snapshot/parseSnapshot'
import { answeredRecords } from './answeredRecords'
import { getReal } from './real'

/** A member that hands the reply on, with its figures as numbers. */
export const get =
  <Reply>(path: string) =>
  async (parameters?: RequestParameters) =>
    soundRecords(await hqDataGet<Reply>(path, parameters))

/**
 * `name` is the table's place inside the reply. A reply without that table goes back unchanged.
 */
const getHistory =
  <Name extends HistoryName>(path: string, name: Name, isArranged = true) =>
  async (parameters: RequestParameters = {}) => {
    const reply = await hqDataGet<{ data: Record<Name, HistoryTable> }>(path, parameters)
    const table = reply.data?.[name]
    // The return value of soundTable is not used: its effect is on the table inside `reply`. The
    // asked fields go along only where the answer keeps to them.
    if (isRecord(table)) soundTable(table, name, isArranged ? parameters.fields : undefined)
    return reply
  }

const report = (options?: PostOptions) => async (query: DataBrowserQuery) =>
  soundReport(await hqDataPost<DataBrowserReply>('/report/query', query, options))

export const queryInBody = report({ paramsInBody: true, jsonBody: true })
export const queryInAddress = report()

type Member<Name extends keyof QuoteRequests> = Awaited<ReturnType<QuoteRequests[Name]>>

/** Names of board columns that the ranking servers call differently. */
const rankedAs: Partial<Record<string, string>> = {
  buy_price: 'bid_price1',
  sell_price: 'offer_price1',
  buy_size: 'bid_qty1',
  sell_size: 'offer_qty1',
}

/** The caller reads its own record again for the next page, so it is changed in place. */
export function renameSortField<T extends RequestParameters>(parameters: T): T {
  // 'buy_price' becomes 'bid_price1'. That name has no entry of its own, so renaming the same
  // record again for the next page changes nothing.
  const name = rankedAs[String(parameters.sort_field_name)]
  if (name) Object.assign(parameters, { sort_field_name: name })
  return parameters
}

export const isCrossMarket = (field?: SortField) => field?.sortInterface === 'cross_market_sort'

const table = <Name extends string>(reply: { data: Record<Name, FieldsTable> }, name: Name) =>
  reply.data[name]

/**
 * Without 'POST' the request goes through hqDataGetOrPost; with it, the parameters go in the body.
 * The result is a plain list, whereas the block's sort keeps the records by key.
 */
async function sort(
  parameters: RequestParameters,
  method: 'GET' | 'POST' = 'GET',
  field?: SortField,
): Promise<SnapshotRecord[]> {
  // Table name and path must change together, since the reply holds its table under this name.
  const name = isCrossMarket(field) ? 'sort_cross_market' : 'sort'
  const path = isCrossMarket(field) ? '/quote/v2/sort_cross_market' : '/quote/v1/sort'
  const query = renameSortField(parameters)
  const reply = await (method === 'POST'
    ? hqDataPost<{ data: Record<string, FieldsTable> }>(path, query, { paramsInBody: true })
    : hqDataGetOrPost<{ data: Record<string, FieldsTable> }>(path, query))
  return Object.values(parseMembers(table(reply, name)!))
}

interface PremiumReply {
  data: {
    qsp_ab_premium: {
      prod_code: string
      hq_type_code: string
      underlying_grp?: { premium_rate: number }[]
    }[]
  }
}

const A_OVER_H = 3

const getPremiumRate: QuoteRequests['getPremiumRate'] = async (parameters) => {
  const reply = await hqDataGet<PremiumReply>('/quote/qsp/qsp_ab_premium_query', parameters)
  // The query type decides what the rate is called in the result: 3 gives `ah_ab_premium_rate`,
  // any other value `ab_ah_premium_rate`.
  const name =
    parameters.qsp_premium_query_type === A_OVER_H ? 'ah_ab_premium_rate' : 'ab_ah_premium_rate'
  // Throws where the list is missing, so that this is not mistaken for no premiums.
  const premiums = answeredRecords(reply.data.qsp_ab_premium)
  // Takes the rate of the first underlying; without one the rate is null, while the record stays.
  return premiums.map(({ prod_code, hq_type_code, underlying_grp }) => ({
    prod_code,
    finance_mic: hq_type_code,
    hq_type_code,
    [name]: toFigure(underlying_grp?.[0]?.premium_rate) ?? null,
  }))
}

/**
 * Holds promises, not replies, so calls made at the same time share one request. Callers with the
 * same code get the same reply object, so a change by one is seen by the others.
 */
const exrights = new Map<string, Promise<Member<'getExrights'>>>()
let forgetsExrights = false

const exrightsOf = get<Member<'getExrights'>>('/quote/v1/exrights')

async function askExrights(parameters: RequestParameters) {
  const reply = await exrightsOf(parameters)
  // Of a security that has never had any, some servers leave out the table.
  if (isRecord(reply.data)) reply.data.exrights ??= {}
  return reply
}

/** Kept until a trading day begins anew. */
function getExrights(parameters: RequestParameters = {}): Promise<Member<'getExrights'>> {
  // Subscribes on the first call and once only; further subscriptions would just clear the same
  // map again.
  if (!forgetsExrights) {
    forgetsExrights = true
    zuf.channel.subscribe('quote/marketReset', () => exrights.clear())
  }
  const key = String(parameters.en_prod_code)
  const known = exrights.get(key)
  if (known) return known
  const pending = askExrights(parameters)
  exrights.set(key, pending)
  // A failure is forgotten so that the next call asks again. Callers still see it, as `pending`
  // itself is returned.
  pending.catch(() => exrights.delete(key))
  return pending
}

const COMMODITIES = '/webservice/webf9/mbq/quotations/forward/getCommodityInfoBySecuCode/'

export const quote: QuoteRequests = {
  getKline: getHistory('/quote/v1/kline', 'candle'),
  async getSImiKLine(parameters) {
    const path = '/quote/v2/qplus/similar_kline/similar_kline_list'
    const reply = await hqDataGet<{ data: { similar_kline_grp: unknown[] } }>(path, parameters)
    // Gives the bare list, empty where the reply has none.
    return reply.data.similar_kline_grp ?? []
  },
  getShortLineList: get('/quote/v2/query_signal_by_offset'),
  getSupportSignalList: get('/quote/v2/support_signal_list'),
  getFormatMapping: get('/quote/v2/signal_result_format_mapping'),
  async getOptionPricing(parameters) {
    const reply = await hqDataGet<{ data: unknown }>('/quote/qsp/qsp_option_price', parameters)
    const { data } = reply
    // Converted in place, so the reply handed back holds the figures.
    if (isRecord(data)) for (const name in data) data[name] = toFigure(data[name])
    return reply
  },
  async getHistorySnapshotData(parameters) {
    const reply = await hqDataGet<{ data: FieldsTable }>('/quote_mbq/snapshot_tick', parameters)
    // Without `fields` there is nothing to tell the columns by, and the reply goes back as it
    // came.
    if (reply.data?.fields) soundRecording(reply.data)
    return reply
  },
  getStockChipData: get('/quote/v2/qplus_stock_chip'),
  getReal,
  async getPrepostReal(parameters) {
    const path = '/quote/v1/snapshot_prepost'
    const reply = await hqDataGet<{ data: { snapshot_prepost: FieldsTable } }>(path, parameters)
    // Gives the parsed records, not the reply around them.
    return parseSnapshot(reply.data.snapshot_prepost)
  },
  sort,
  // The same as sort with the cross-market field, which decides both path and table.
  sortCrossMarket: (parameters = {}) =>
    sort(parameters, 'GET', { sortInterface: 'cross_market_sort' }),
  getTick: getHistory('/quote/v1/tick', 'tick'),
  // Curves answer more fields than they are asked for.
  getTickRange: getHistory('/quote/v1/tick_range', 'tick', false),
  getTickauction: getHistory('/quote/v1/tickauction', 'tickauction'),
  getTrend: getHistory('/quote/v1/trend', 'trend'),
  getRealTrend: getHistory('/quote/v1/real_trend', 'trend'),
  getTread5day: getHistory('/quote/v1/trend5day', 'trend'),
  getLinkCode: get('/quote/v1/code'),
  getExrights,
  getFundflow: get('/quote/v2/fundflow_day'),
  queryWizard: get('/quote/v1/wizard'),
  getExrightsByDate: get('/quote/v1/exrightsbydate'),
  async getCodes(parameters) {
    const reply = await hqDataGet<{ data: FieldsTable }>('/quote/v1/codes', parameters)
    return parseSnapshot(reply.data, 'array')
  },
  getPremiumRate,
  getUnderlying: get('/quote/v1/underlying_query'),
  getUnderlyingCodeCP: get('/quote/v1/options_quote'),
  getWarningResult: get('/quote/qsp/qsp_alert_query'),
  readWarningResult: get('/quote/qsp/qsp_alert_read'),
  getChgChartData: get('/quote/v2/market_chg_diagram'),
  getFundKline: queryInBody,
  getFundType: queryInBody,
  tradingDayInfo: queryInAddress,
  getRelateFundByStock: queryInBody,
  // The code is part of the path here, so it is encoded: the "/" in 'A/B' would otherwise add a
  // segment. The parameters stay empty.
  getRelateGoodsByStock: ({ prod_code }) =>
    hqDataPost(
      COMMODITIES + encodeURIComponent(prod_code),
      {},
      {
        paramsInBody: true,
        jsonBody: true,
        jsonContentType: true,
      },
    ),
  getGoodsStockComponent: queryInAddress,
}
