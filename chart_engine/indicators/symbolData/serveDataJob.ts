/*
 * Turns one data job of a script into a request to the host and files the reply in the
 * JSSymbolData that later runs read. ServeDataJob picks a handler by job ID. The handler may first
 * look whether the data is already there, and otherwise goes through request(), which offers the
 * question to NetworkFilter and may then send it over HTTP. The reply is stored before `done` is
 * called, because `done` lets the waiting script go on. What is stored is mostly fitted to the
 * chart's own bars, so those have to be in place first.
 */
import { BarSeries } from '../../data/barSeries'
import { JsonDataToHistoryData, JsonDataToMinuteHistoryData } from '../../data/kline'
import { IsDayPeriod, IsMinutePeriod } from '../../constants/periods'
import type { KLineDataPacket } from '../../types/bars'
import { customFunctions, customVariables } from '../script/customNames'
import { ScriptJobId, type ScriptJob } from '../script/dataJobs'
import { ScriptError } from '../script/scriptError'
import { fitDatedValues, type DatedValue } from './datedValues'
import { financeFieldOf, RecvStockDayData, type StockDayReply } from './finance'
import { ScriptDataTypeId, type JSSymbolData } from './jsSymbolData'
import { RecvCompanyReleaseDate, type CompanyReply } from './releaseDate'
import { requestAddresses, type DataRequest } from './requests'

/**
 * A handler calls `done` at once when there is nothing to fetch, or leaves that to request() or to
 * a host's Download. An unanswered request never calls it, so the script keeps waiting.
 */
type Serve = (data: JSSymbolData, job: ScriptJob, done: () => void) => void

/**
 * Asks the host. Without one nobody answers: the script then has no values, and that is no error.
 */
function request<Reply>(
  data: JSSymbolData,
  details: DataRequest,
  receive: (reply: Reply) => void,
  done: () => void,
) {
  // Shared by the filter and the HTTP path. The order matters: `done` may run the script straight
  // away, and that run must find what `receive` has stored.
  const answer = (reply: unknown) => {
    receive(reply as Reply)
    done()
  }
  // A fresh object for each request, so that a PreventDefault set by the host stays with this one
  // question.
  const offered = { ...details, Self: data, PreventDefault: false }
  data.NetworkFilter?.(offered, answer)
  // PreventDefault is read as soon as the filter returns, so a host that answers later must still
  // set it during the call. Details without a Request have no HTTP route, and the filter alone can
  // answer them.
  if (offered.PreventDefault || !details.Request) return
  // If HttpRequest is missing, the optional call skips the whole chain. A failed request is logged
  // and `done` is not called.
  data
    .HttpRequest?.(details.Request)
    .then(answer)
    .catch((error) => console.warn(`[${details.Name}] error, http `, error))
}

const barFields = ['name', 'symbol', 'yclose', 'open', 'price', 'high', 'low', 'vol']

/** Day bars are needed only beside the minute bars of a K-line chart. */
const GetSymbolDayData: Serve = (data, _job, done) => {
  // DayData is one slot for the whole symbol, not keyed by job. Once it is filled, later jobs
  // finish without a request.
  const isNeeded =
    data.DataType === ScriptDataTypeId.KLINE_ID &&
    IsMinutePeriod(data.Period, true) &&
    !data.DayData
  if (!isNeeded) return done()
  const body = { field: barFields, symbol: data.Symbol, start: -1, count: data.MaxRequestDataCount }
  request<KLineDataPacket>(
    data,
    {
      Name: 'JSSymbolData::GetSymbolDayData',
      Explain: '日线数据',
      Request: { Url: requestAddresses.KLineApiUrl(), Type: 'POST', Data: body },
    },
    (reply) => (data.DayData = dayBars(data, reply)),
    done,
  )
}

/**
 * Stands below its user, which works because it is first called when a reply arrives, long after
 * the module has loaded.
 */
const dayBars = ({ Right, Period, Symbol }: JSSymbolData, reply: KLineDataPacket) =>
  new BarSeries(JsonDataToHistoryData(reply), { Right, Period, Symbol })

const GetFinanceData: Serve = (data, { ID }, done) => {
  // Values are kept by job ID, so a second script with the same need costs no request.
  if (data.FinanceData.has(ID)) return done()
  const field = ['name', 'date', 'symbol', financeFieldOf(ID)]
  request<StockDayReply>(
    data,
    {
      Name: 'JSSymbolData::GetFinanceData',
      Explain: '财务数据',
      JobID: ID,
      Request: {
        Url: requestAddresses.StockHistoryDayApiUrl(),
        Type: 'POST',
        Data: { field, symbol: [data.Symbol], orderfield: 'date' },
      },
    },
    (reply) => {
      // The conversion also gets the market value, so a field that is measured against it has to
      // be answered after the market value job.
      const values = RecvStockDayData(reply, ID, data.Data?.Data ?? [], data.MarketValue)
      // A reply of no use leaves no entry: `done` still runs, and the next run of the job asks
      // again.
      if (values === undefined) return
      data.FinanceData.set(ID, values)
      // Kept a second time outside the map, because the conversion above reads it from here for
      // the other finance fields.
      if (ID === ScriptJobId.JOB_DOWNLOAD_MARKETVALUE_DATA) data.MarketValue = values as never
    },
    done,
  )
}

const GetCompanyReleaseDate: Serve = (data, { ID }, done) => {
  if (data.FinanceData.has(ID)) return done()
  const body = { field: ['name', 'symbol', 'company.releasedate'], symbol: [data.Symbol] }
  request<CompanyReply>(
    data,
    {
      Name: 'JSSymbolData::GetCompanyReleaseDate',
      Explain: '上市日期',
      JobID: ID,
      Request: { Url: requestAddresses.RealtimeApiUrl(), Type: 'POST', Data: body },
    },
    (reply) => {
      // Gives undefined unless the reply has exactly one stock with a listing date. Nothing is
      // stored then, and a later job asks again.
      const days = RecvCompanyReleaseDate(reply, data.Data?.Data ?? [])
      if (days) data.FinanceData.set(ID, days)
    },
    done,
  )
}

interface GroupReply {
  stock?: Record<'industry' | 'concept' | 'region', { name: string; symbol: string }[]>[]
}

const GetGroupData: Serve = (data, { ID }, done) =>
  request<GroupReply>(
    data,
    { Name: 'JSSymbolData::GetGroupData', Explain: '行业,概念,地区', JobID: ID },
    ({ stock }) => {
      // Zero or several stocks can't be matched to the chart's symbol, so such a reply changes
      // nothing.
      if (stock?.length !== 1) return
      // A list that the host leaves out becomes an empty one, so readers of ExtendData find all
      // three.
      const membersOf = (key: 'industry' | 'concept' | 'region') =>
        (stock[0]![key] ?? []).map(({ name, symbol }) => ({ Name: name, Symbol: symbol }))
      data.ExtendData.set(ID, {
        Industry: membersOf('industry'),
        Concept: membersOf('concept'),
        Region: membersOf('region'),
      })
    },
    done,
  )

/** The bars of the reference index, one for each of the chart's own. */
const GetIndexData: Serve = (data, { ID }, done) =>
  request<KLineDataPacket>(
    data,
    { Name: 'JSSymbolData::GetIndexData', Explain: '大盘K线数据', JobID: ID },
    (reply) => {
      const { Period, Data } = data
      const isMinute = IsMinutePeriod(Period, true)
      const bars = isMinute ? JsonDataToMinuteHistoryData(reply) : JsonDataToHistoryData(reply)
      // Decides two things below: whether the bars of the reply are first combined to the chart's
      // period, and how they are then laid over the chart's bars.
      const isBuilt = IsDayPeriod(Period, false) || IsMinutePeriod(Period, false)
      const built = isBuilt ? new BarSeries(bars).GetPeriodData(Period) : bars
      // Combining comes before the overlay, since the overlay matches bars of the chart's own
      // period. Without chart bars the reply's bars are kept as they are.
      data.IndexData = new BarSeries(Data?.GetOverlayData(built, isBuilt) ?? built, { Period })
    },
    done,
  )

const GetLatestData: Serve = (data, { ID }, done) =>
  request<Record<string, number>>(
    data,
    { Name: 'JSSymbolData::GetLatestData', Explain: '最新行情', JobID: ID },
    (reply) => (data.LatestData = reply),
    done,
  )

const GetOtherSymbolData: Serve = (data, job, done) => {
  const [symbol] = readArguments(data, job, 'GetOtherSymbolData() Error: ')
  // Lower case makes 600000.SH and 600000.sh one entry, and one request.
  const key = data.ReadSymbol(symbol).toLowerCase()
  // The chart's own symbol needs no request, as its bars are already loaded.
  if (key === data.Symbol.toLowerCase() || data.OtherSymbolData.has(key)) return done()
  request<KLineDataPacket>(
    data,
    { Name: 'JSSymbolData::GetOtherSymbolData', Explain: 'K线数据', JobID: job.ID, Symbol: key },
    (reply) => {
      // Without chart bars an empty series is stored. It still counts as present, so the symbol is
      // not asked for again.
      const bars = data.Data?.GetOverlayData(JsonDataToHistoryData(reply), true) ?? []
      data.OtherSymbolData.set(key, new BarSeries(bars, { Symbol: key }))
    },
    done,
  )
}

/**
 * Needs a job that carries SF. Replies are filed under its Key and not the job ID, so that
 * different sections don't overwrite one another.
 */
const GetSectionFinance: Serve = (data, { ID, SF }, done) =>
  request<Record<number, number>>(
    data,
    { Name: 'JSSymbolData::GetSectionFinance', Explain: '报告期财务数据', JobID: ID, SF },
    (reply) => data.SectionFinanceData.set(SF!.Key, reply),
    done,
  )

/** Series that a host gives as dated values: margin, flows, counts, news, ratios. */
const GetDatedValues: Serve = (data, job, done) => {
  const args = readArguments(data, job, `${job.FunctionName}() Error: `)
  // The arguments are part of the key: UPCOUNT('A') and UPCOUNT(7) are asked for and kept apart.
  // Unless the job is marked IsSelfSymbol, the first argument also serves as the symbol of the
  // request, with the chart's symbol when there is none.
  const key = data.SeriesKey(job.ID, job.FunctionName, args)
  if (data.ValueData.has(key)) return done()
  request<{ data?: DatedValue[] }>(
    data,
    {
      Name: 'JSSymbolData::GetDatedValues',
      Explain: '指标数据',
      JobID: job.ID,
      FunctionName: job.FunctionName,
      Symbol: job.IsSelfSymbol ? data.Symbol : (args[0] ?? data.Symbol),
      Args: args,
    },
    (reply) => data.ValueData.set(key, fitDatedValues(data.Data?.Data ?? [], reply.data ?? [])),
    done,
  )
}

const DownloadCustomVariantData: Serve = (data, { Name = '' }, done) => {
  // A variable without a Download has nothing to wait for. With one, the script waits until the
  // host calls Success.
  const download = customVariables.get(Name)?.Download
  if (download) download({ ...data.Context(Name), Success: done })
  else done()
}

const DownloadCustomFunctionData: Serve = (data, job, done) => {
  const { Name = '', Token = { Index: 0, Line: 1 } } = job
  const download = customFunctions.get(Name)?.Download
  const Args = readArguments(data, job, 'DownloadCustomFunctionData() Error: ')
  // What has to be computed first can't be known before the script runs.
  if (!download || Args.length < (job.Args?.length ?? 0)) return done()
  // Puts the position of the call on the host's message, so that the error points into the script.
  const ThrowError = (message: string): never => {
    throw new ScriptError(message, Token)
  }
  download({ ...data.Context(Name), Args, ThrowError, Success: done })
}

const DownloadCustomAPIData: Serve = (data, job, done) => {
  // This request has no HTTP route, so without a filter it would never be answered. Finishing here
  // lets the script go on without the data.
  if (!data.NetworkFilter) return done()
  const Args = readArguments(data, job, 'LoadAPIData() Error: ')
  request<{ data?: DatedValue[] }>(
    data,
    { Name: 'JSSymbolData::DownloadCustomAPIData', Explain: '下载自定义api数据', Args },
    (reply) =>
      data.CustomAPIData.set(
        String(Args[0]),
        fitDatedValues(data.Data?.Data ?? [], reply.data ?? []),
      ),
    done,
  )
}

/** The arguments that can be known before the script runs: literals and the indicator's own. */
function readArguments(data: JSSymbolData, { Args = [], Token }: ScriptJob, complaint: string) {
  const values: (number | string)[] = []
  for (const node of Args) {
    // Stops at the first argument that has to be computed, so the result may be shorter than the
    // call: ('A', C+1, 7) gives ['A']. Skipping it instead would move 7 to the wrong place.
    if (node.Type !== 'Literal' && node.Type !== 'Identifier') break
    const read = data.ReadArgumentValue(node)
    if ('Error' in read)
      throw new ScriptError(`${complaint}${read.Error}`, Token ?? { Index: 0, Line: 1 })
    values.push(read.Value)
  }
  return values
}

/**
 * Built while the module loads, so the handlers must be declared above it. The first two jobs have
 * nothing to fetch here.
 */
const served = new Map<number, Serve>([
  [ScriptJobId.JOB_DOWNLOAD_SYMBOL_DATA, (_data, _job, done) => done()],
  [ScriptJobId.JOB_EXECUTE_INDEX, (_data, _job, done) => done()],
  [ScriptJobId.JOB_DOWNLOAD_SECTION_SF, GetSectionFinance],
  [ScriptJobId.JOB_DOWNLOAD_SYMBOL_DAY_DATA, GetSymbolDayData],
  [ScriptJobId.JOB_DOWNLOAD_INDEX_DATA, GetIndexData],
  [ScriptJobId.JOB_DOWNLOAD_SYMBOL_LATEST_DATA, GetLatestData],
  [ScriptJobId.JOB_DOWNLOAD_RELEASE_DATE_DATA, GetCompanyReleaseDate],
  [ScriptJobId.JOB_DOWNLOAD_GROUP_DATA, GetGroupData],
  [ScriptJobId.JOB_DOWNLOAD_OTHER_SYMBOL_DATA, GetOtherSymbolData],
  [ScriptJobId.JOB_CUSTOM_VARIANT_DATA, DownloadCustomVariantData],
  [ScriptJobId.JOB_CUSTOM_FUNCTION_DATA, DownloadCustomFunctionData],
  [ScriptJobId.JOB_DOWNLOAD_CUSTOM_API_DATA, DownloadCustomAPIData],
])

/** Serves one data job and calls `done` when its data is there. */
export function ServeDataJob(data: JSSymbolData, job: ScriptJob, done: () => void) {
  // Finance IDs are recognised by having a field, then the table is asked, and any other ID is
  // taken for a series of dated values. A new job of another kind therefore needs an entry in the
  // table.
  const serve = financeFieldOf(job.ID) ? GetFinanceData : (served.get(job.ID) ?? GetDatedValues)
  serve(data, job, done)
}
