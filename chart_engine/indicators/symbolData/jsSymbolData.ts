/*
 * Answers what a script run asks for: names through ReadName, functions through CallFunction.
 * Parameters and the chart's bars are there from the start; the other fields and maps begin empty
 * and have to be filled by the data jobs before the run reads them. Known data that did not arrive
 * reads as a column of NaN, so the script still computes, while an unknown name gives undefined
 * and ends the script with an error. ExecuteIndex runs a second script over the same bars with a
 * new instance of the class.
 */
import type { BarColumns, BarSeries } from '../../types/bars'
import type { IndicatorArgument, IndicatorDefinition, ScriptChart } from '../../types/indicator'
import { SUMS_FROM, type Column, type ScriptValue } from '../functions/define'
import { ScriptFunctionLibrary } from '../functions/scriptFunctionLibrary'
import { IndexScript } from '../indexScript'
import { compileScript } from '../script/compile'
import { customVariables, type CustomContext } from '../script/customNames'
import {
  GetFinnanceJobID,
  GetMarginJobID,
  GetNewsAnalysisID,
  GetSectionFinanceID,
  ScriptJobId,
} from '../script/dataJobs'
import type { ExpressionNode, ProgramNode } from '../script/nodes'
import { ScriptRun, type ScriptHost } from '../script/run'
import { ScriptError, type ScriptPosition } from '../script/scriptError'

/** The columns of a security's bars by their names in scripts. */
const columnNames: Record<string, keyof BarColumns> = {
  CLOSE: 'Close',
  C: 'Close',
  VOL: 'Vol',
  V: 'Vol',
  OPEN: 'Open',
  O: 'Open',
  HIGH: 'High',
  H: 'High',
  LOW: 'Low',
  L: 'Low',
  AMOUNT: 'Amount',
  AMO: 'Amount',
  VOLINSTK: 'Position',
}
/**
 * The turnover names work only for the chart's own security; other securities are read through
 * columnNames.
 */
const ownColumnNames: Record<string, keyof BarColumns> = {
  ...columnNames,
  TURNOVER: 'turnoverRatio',
  TUR: 'turnoverRatio',
}

/** The fields of the newest quote by their DYNAINFO number. */
const latestFields: Record<number, string> = {
  3: 'YClose',
  4: 'Open',
  5: 'High',
  6: 'Low',
  7: 'Price',
  8: 'Vol',
  10: 'Amount',
  13: 'Amplitude',
  14: 'Increase',
  37: 'Exchangerate',
}

export const ScriptDataTypeId = {
  KLINE_ID: 0,
  MINUTE_ID: 2,
  HISTORY_MINUTE_ID: 3,
  MULTIDAY_MINUTE_ID: 4,
} as const

export interface GroupMember {
  Name: string
  Symbol: string
}

/** Names that stand for a series from outside, by the job that brings it. */
const outsideVariables: Record<string, [job: number, name?: string]> = {
  VOLR: [ScriptJobId.JOB_DOWNLOAD_VOLR_DATA],
  ADVANCE: [ScriptJobId.JOB_DOWNLOAD_INDEX_INCREASE_DATA, 'ADVANCE'],
  DECLINE: [ScriptJobId.JOB_DOWNLOAD_INDEX_INCREASE_DATA, 'DECLINE'],
}
/**
 * These are read from IndexData and not from the chart's own bars.
 */
const indexVariables: Record<string, keyof BarColumns> = {
  INDEXA: 'Amount',
  INDEXC: 'Close',
  INDEXH: 'High',
  INDEXL: 'Low',
  INDEXO: 'Open',
  INDEXV: 'Vol',
}
/**
 * The values are the keys of the group lists kept in ExtendData.
 */
const groupVariables: Record<string, string> = {
  HYBLOCK: 'Industry',
  GNBLOCK: 'Concept',
  DYBLOCK: 'Region',
}
/**
 * readOutside tests the id for truth, so a job with the id 0 would make its name unknown.
 */
const financeVariables: Record<string, number> = {
  CAPITAL: ScriptJobId.JOB_DOWNLOAD_CAPITAL_DATA,
  EXCHANGE: ScriptJobId.JOB_DOWNLOAD_EXCHANGE_DATA,
}

/**
 * A result of null means no value and reads as NaN at every position; undefined is left for
 * unknown names.
 */
type Call = (data: JSSymbolData, args: ScriptValue[], position: ScriptPosition) => ScriptValue

/**
 * Consulted after the function library, so a library function of the same name hides an entry
 * here.
 */
const functions: Record<string, Call> = {
  FINANCE: (data, [id], position) => data.GetFinanceCacheData(id, position),
  // A number without a job falls back to job 0 and raises no error, unlike FINANCE.
  MARGIN: (data, [id]) => data.GetValueData(GetMarginJobID(id) ?? 0),
  NEWS: (data, [id]) => data.GetValueData(GetNewsAnalysisID(id) ?? 0),
  // The key has to match the one that ScriptSyntaxBuilder gives the period, as in "2020-1". A
  // missing period or field gives null.
  SF: (data, [year, quarter, field]) =>
    data.SectionFinanceData.get(`${year}-${quarter}`)?.[GetSectionFinanceID(field) ?? 0] ?? null,
  STKINDI: (data, args, position) => data.ExecuteIndex(args, position),
  // The arguments go into the key, so HK2SHSZ(1) and HK2SHSZ(2) are separate series.
  HK2SHSZ: (data, args) => data.GetValueData(ScriptJobId.JOB_DOWNLOAD_HK_TO_SHSZ, 'HK2SHSZ', args),
  UPCOUNT: (data, args) =>
    data.GetValueData(ScriptJobId.JOB_DOWNLOAD_INDEX_INCREASE_DATA, 'UPCOUNT', args),
  DOWNCOUNT: (data, args) =>
    data.GetValueData(ScriptJobId.JOB_DOWNLOAD_INDEX_INCREASE_DATA, 'DOWNCOUNT', args),
  DYNAINFO: (data, [id]) => data.GetLatestCacheData(Number(id)),
  CODELIKE: (data, [prefix]) => data.CODELIKE(String(prefix)),
  NAMELIKE: (data, [prefix]) => data.NAMELIKE(String(prefix)),
  // A plain number has no positions to look up, so only a column is accepted.
  REFDATE: (data, [column, date]) =>
    column instanceof Float64Array ? data.REFDATE(column, Number(date)) : null,
  TOTALBARSCOUNT: (data) => data.GetTotalBarsCount(),
  LOADAPIDATA: (data, [name]) => data.CustomAPIData.get(String(name)) ?? data.GetDrawNull(),
}

/** What one script reads: the bars, the parameters, and the series that its data jobs brought. */
export class JSSymbolData implements ScriptHost {
  readonly Symbol: string
  readonly Name: string
  readonly Period: number
  readonly Right: number
  readonly NetworkFilter: ScriptChart['NetworkFilter']
  readonly HttpRequest: ScriptChart['HttpRequest']
  readonly PointerToShares: number
  DataType: number = ScriptDataTypeId.KLINE_ID
  /** The bars before they were put into a longer period. */
  readonly SourceData: BarSeries | null
  DayData: BarSeries | null = null
  IndexData: BarSeries | null = null
  MarketValue: Column | null = null
  LatestData: Record<string, number> | null = null
  MaxRequestDataCount = 1000
  /**
   * By job id. A job may leave a column, one number for all bars, or null when its reply had no
   * record.
   */
  readonly FinanceData = new Map<number, Column | number | null>()
  readonly ExtendData = new Map<number, Record<string, GroupMember[]>>()
  readonly CustomAPIData = new Map<string, Column>()
  /** Values of a report period by field, the period as "2024-1". */
  readonly SectionFinanceData = new Map<string, Record<number, number>>()
  /** Series that came as dated values, by `SeriesKey`. */
  readonly ValueData = new Map<string, Column>()
  /** The bars of other securities, by their symbols in lower case. */
  readonly OtherSymbolData = new Map<string, BarSeries>()

  /**
   * The length at creation. The series may grow in place, and `fits` needs the old length to
   * notice it.
   */
  private readonly length: number
  /**
   * Made before the constructor's body runs: Symbol, Period and the length are not set yet when
   * the library receives the instance, so it may keep it but not read these.
   */
  private readonly library = new ScriptFunctionLibrary(this)

  constructor(
    readonly AST: ProgramNode,
    readonly Data: BarSeries | null,
    chart: ScriptChart,
    readonly Arguments: readonly IndicatorArgument[] = [],
  ) {
    // An empty symbol is replaced as well as a missing one; the same holds below for a
    // PointerToShares of 0.
    this.Symbol = chart.Symbol || '600000.sh'
    this.Name = chart.Name ?? ''
    this.Period = chart.Period
    this.SourceData = chart.SourceData ?? null
    this.Right = Data?.Right ?? 0
    this.length = Data?.length ?? 0
    this.NetworkFilter = chart.NetworkFilter
    this.HttpRequest = chart.HttpRequest
    this.PointerToShares = chart.PointerToShares || 100
  }

  /** Whether all that was brought still belongs to these bars. */
  fits(series: BarSeries, args: readonly IndicatorArgument[]): boolean {
    // Series and arguments are compared by identity: a new array with equal values counts as a
    // change. A tick that only alters the last bar keeps the length, so the data stays in use.
    return this.Data === series && this.length === series.length && this.Arguments === args
  }

  /** An argument comes before market data of the same name. */
  ReadName(name: string): ScriptValue | undefined {
    const argument = this.Arguments.find(({ Name }) => Name === name)
    // Parameters are numbers for the script; a text that is no number becomes NaN.
    if (argument) return Number(argument.Value)
    // -1 stands for a series that gives no such position, or for no series at all.
    if (name === SUMS_FROM) return this.Data?.SumsFrom ?? -1
    // The chart's own columns come first, so readOutside sees only names that are no column of the
    // bars.
    return this.GetSymbolCacheData(name) ?? this.readOutside(name)
  }

  private readOutside(name: string): ScriptValue | undefined {
    const outside = outsideVariables[name]
    if (outside) return this.GetValueData(...outside)
    const indexColumn = indexVariables[name]
    // Bars of the index that are missing make a known name empty, not unknown.
    if (indexColumn) return this.IndexData?.columns[indexColumn] ?? this.GetDrawNull()
    const finance = financeVariables[name]
    // A stored null is treated like a missing entry, while a stored 0 is kept.
    if (finance) return this.FinanceData.get(finance) ?? this.GetDrawNull()
    const group = groupVariables[name]
    if (group) {
      const groups = this.ExtendData.get(ScriptJobId.JOB_DOWNLOAD_GROUP_DATA)?.[group] ?? []
      // The members' names become one text: "A" and "B" give "A B".
      return groups.map(({ Name }) => Name).join(' ')
    }
    // A custom variable without a Read function gives undefined, which the run reports as
    // unreadable.
    return customVariables.get(name)?.Read?.(this.Context(name))
  }

  CallFunction(
    name: string,
    args: ScriptValue[],
    position: ScriptPosition,
  ): ScriptValue | undefined {
    if (this.library.Has(name)) return this.library.Call(name, args, position)
    const call = functions[name]
    // What is left may be a column called like a function, such as CLOSE('000001.sz'); any other
    // name comes back undefined.
    return call ? call(this, args, position) : this.GetOtherSymolCacheData(name, args)
  }

  /**
   * Another indicator's output on the same bars: the security, "MACD" or "MACD.DIF", then values for
   * the indicator's arguments.
   */
  ExecuteIndex(given: ScriptValue[], position: ScriptPosition): Column {
    const [symbol, path] = given
    // "MACD.DIF" gives the key MACD and the output DIF; a plain "MACD" leaves the output
    // undefined.
    const [key = '', output] = String(path).split('.')
    const definition = new IndexScript().Get(key)
    if (!definition) throw new ScriptError(`can't read ${key}`, position)
    // Only the chart's own bars are at hand, so for another security the result is empty. Case is
    // ignored.
    if (this.ReadSymbol(String(symbol ?? '')).toLowerCase() !== this.Symbol.toLowerCase())
      return this.GetDrawNull()
    const read = this.ReadIndexArgumentValue(given, definition)
    if ('Error' in read) throw new ScriptError(read.Error, position)
    const script = compileScript(definition.Script)
    const run = new ScriptRun(script)
    // The inner instance takes symbol, period and the other settings from this one, but starts
    // without the series brought by jobs. A new run has no earlier values, so it computes from bar
    // 0.
    run.Execute(
      new JSSymbolData(script.tree, this.Data, this, read.Args),
      this.GetTotalBarsCount(),
      0,
    )
    // Without an output name the first output is taken; a name that the script does not have gives
    // an empty column.
    const found = script.outputs.find(({ Name }) => !output || Name === output)
    return found ? run.Column(found.cell) : this.GetDrawNull()
  }

  /** What a host's own code learns of the chart. */
  Context(name: string): CustomContext {
    const { Symbol, Period, Right, Data } = this
    return { Name: name, Symbol, Period, Right, KData: Data?.Data ?? [] }
  }

  SeriesKey(job: number, name = '', args: readonly ScriptValue[] = []): string {
    // Job 7 with UPCOUNT and 'A' gives "7,UPCOUNT,A", and without a name "7,". Whoever stores a
    // series must build its key here, or the lookup misses it.
    return [job, name, ...args].join(',')
  }

  GetValueData(job: number, name?: string, args?: readonly ScriptValue[]): Column {
    return this.ValueData.get(this.SeriesKey(job, name, args)) ?? this.GetDrawNull()
  }

  /** A column of the security's own bars; undefined for any other name. */
  GetSymbolCacheData(name: string): Column | undefined {
    const column = ownColumnNames[name]
    // A known column without data gives an array of length 0, because undefined would make the
    // name unknown.
    return column && (this.Data?.columns[column] ?? new Float64Array())
  }

  GetOtherSymolCacheData(name: string, args: readonly ScriptValue[] = []): Column | undefined {
    // The map's keys are in lower case, so '000001.SZ' and '000001.sz' find the same bars.
    const symbol = String(args[0] ?? '').toLowerCase()
    // The own security needs no download: on 600000.sh, CLOSE('600000.SH') is the same column as
    // CLOSE.
    if (args.length === 0 || symbol === this.Symbol.toLowerCase())
      return this.GetSymbolCacheData(name)
    const column = columnNames[name]
    return column && (this.OtherSymbolData.get(symbol)?.columns[column] ?? this.GetDrawNull())
  }

  GetLatestCacheData(id: number): number | null {
    const field = latestFields[id]
    // DYNAINFO(7) reads Price. A quote of 0 is kept; null stands for an unknown number, a missing
    // field or no quote yet.
    return field ? (this.LatestData?.[field] ?? null) : null
  }

  GetFinanceCacheData(id: ScriptValue | undefined, position: ScriptPosition): Column | number {
    const job = GetFinnanceJobID(id)
    // Only a number without a job is an error. A known one whose data is missing gives an empty
    // column.
    if (job === undefined) throw new ScriptError(`不支持FINANCE(${id})`, position)
    return this.FinanceData.get(job) ?? this.GetDrawNull()
  }

  GetTotalBarsCount(): number {
    // Read from the series at each call, unlike the private length, so it follows bars that were
    // added later.
    return this.Data?.length ?? 0
  }

  /** One empty entry a bar. */
  GetDrawNull(): Column {
    // Each call makes a new array. ScriptRun sees that as a changed value and computes the cells
    // after it from bar 0 again.
    return new Float64Array(this.GetTotalBarsCount()).fill(NaN)
  }

  CODELIKE(prefix: string): number {
    // Gives 1 or 0, as conditions in scripts do: '600' on 600000.sh gives 1. Case matters.
    return Number(this.Symbol.startsWith(prefix))
  }

  NAMELIKE(prefix: string): number {
    return Number(this.Name.startsWith(prefix))
  }

  /** The value of a column on a date; null without a bar of that date. */
  REFDATE(column: Column, date: number): number | null {
    // The first bar of the date counts when several share it. Without one the index is -1, which
    // no column has, so the result is null.
    const index = this.Data?.Data.findIndex((bar) => bar.Date === date) ?? -1
    return column[index] ?? null
  }

  /** A literal's value, or that of the argument whose name the node is. */
  ReadArgumentValue(node: ExpressionNode): { Value: number | string } | { Error: string } {
    // Failures come back as a value and are not thrown, because only the caller knows the position
    // in the script.
    if (node.Type === 'Literal') return { Value: node.Value }
    if (node.Type !== 'Identifier') return { Error: `can't read ${node.Type}, type error.` }
    const argument = this.Arguments.find(({ Name }) => Name === node.Name)
    return argument ? { Value: argument.Value } : { Error: `can't read ${node.Name}` }
  }

  /** Another indicator's arguments: what a script gives from its third argument on replaces them in order. */
  ReadIndexArgumentValue(
    [, , ...given]: readonly (ExpressionNode | ScriptValue)[],
    index: Pick<IndicatorDefinition, 'Args'>,
  ): { Args: IndicatorArgument[] } | { Error: string } {
    // A new list, so the definition's own defaults stay untouched for its next use.
    const Args: IndicatorArgument[] = []
    for (const [i, { Name, Value }] of index.Args.entries()) {
      // With defaults 12, 26 and 9 and a single given 5 the result is 5, 26, 9. A given null also
      // takes the default, which keeps the `in` test below from meeting null.
      const argument = given[i] ?? Value
      // A column is an object too, so the Type field is what tells a syntax node from a value.
      const isNode = typeof argument === 'object' && 'Type' in argument
      const read = isNode ? this.ReadArgumentValue(argument) : { Value: argument }
      // The first argument that cannot be read ends the loop, and no partial list is returned.
      if ('Error' in read) return read
      Args.push({ Name, Value: Number(read.Value) })
    }
    return { Args }
  }

  /** An empty text is the chart's own security; markets are written in small letters. */
  ReadSymbol(symbol: number | string | undefined): string {
    if (symbol === undefined || symbol === '') return this.Symbol
    // '600000.SH' becomes '600000.sh'. The lookbehind wants a character before the dot, so '.SH'
    // alone stays as it is, and other endings are not changed.
    return String(symbol).replace(/(?<=.)\.SH|(?<=.)\.SZ/, (market) => market.toLowerCase())
  }
}
