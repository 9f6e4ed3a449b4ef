import type { BarColumns, BarSeries } from '../../types/bars'
import type { IndicatorArgument } from '../../types/indicator'
import type { Column, ScriptValue } from '../functions/define'
import { ScriptFunctionLibrary } from '../functions/scriptFunctionLibrary'
import { customVariables } from '../script/customNames'
import { GetFinnanceJobID, GetMarginJobID } from '../script/dataJobs'
import type { ExpressionNode, ProgramNode } from '../script/nodes'
import type { ScriptHost } from '../script/run'
import { ScriptError, type ScriptPosition } from '../script/scriptError'
import type { DataRequest } from './requests'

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

/** What one script reads: the bars, the parameters, and the series that its data jobs brought. */
export class JSSymbolData implements ScriptHost {
  Symbol: string
  Name: string
  Period: number
  Right: number
  DataType: number = ScriptDataTypeId.KLINE_ID
  /** The bars before they were put into a longer period. */
  SourceData: BarSeries | null = null
  DayData: BarSeries | null = null
  IndexData: BarSeries | null = null
  MarketValue: Column | null = null
  LatestData: Record<string, number> | null = null
  MaxRequestDataCount = 1000
  readonly FinanceData = new Map<number, Column | number | null>()
  readonly MarginData = new Map<number, Column>()
  readonly ExtendData = new Map<number, Record<string, GroupMember[]>>()
  readonly CustomAPIData = new Map<string, Column>()
  /** By security, in lower case. */
  readonly OtherSymbolData = new Map<string, BarSeries>()
  /** A host's way to serve requests; the engine itself sends none. */
  static NetworkFilter?: (request: DataRequest, answer: (reply: unknown) => void) => void

  private readonly library = new ScriptFunctionLibrary(this)

  constructor(
    readonly AST: ProgramNode,
    public Data: BarSeries | null,
    chart: { Symbol?: string; Name?: string; Period: number },
    public Arguments: readonly IndicatorArgument[] = [],
  ) {
    this.Symbol = chart.Symbol || '600000.sh'
    this.Name = chart.Name ?? ''
    this.Period = chart.Period
    this.Right = Data?.Right ?? 0
  }

  /** An argument comes before market data of the same name. */
  ReadName(name: string): ScriptValue | undefined {
    const argument = this.Arguments.find(({ Name }) => Name === name)
    if (argument) return Number(argument.Value)
    const own = this.GetSymbolCacheData(name)
    if (own) return own
    return customVariables.get(name)?.Read?.(this.library.Context(name))
  }

  CallFunction(
    name: string,
    args: ScriptValue[],
    position: ScriptPosition,
  ): ScriptValue | undefined {
    if (this.library.Has(name)) return this.library.Call(name, args, position)
    switch (name) {
      case 'FINANCE':
        return this.GetFinanceCacheData(args[0], position)
      case 'MARGIN':
        return this.MarginData.get(GetMarginJobID(args[0]) ?? 0) ?? this.GetDrawNull()
      case 'DYNAINFO':
        return this.GetLatestCacheData(Number(args[0]))
      case 'CODELIKE':
        return this.CODELIKE(String(args[0]))
      case 'NAMELIKE':
        return this.NAMELIKE(String(args[0]))
      case 'REFDATE':
        return this.REFDATE(args[0] as Column, Number(args[1]))
      case 'TOTALBARSCOUNT':
        return this.GetTotalBarsCount()
      case 'LOADAPIDATA':
        return this.CustomAPIData.get(String(args[0])) ?? this.GetDrawNull()
    }
    return columnNames[name] ? this.GetOtherSymolCacheData(name, args) : undefined
  }

  /** A column of the security's own bars; undefined for any other name. */
  GetSymbolCacheData(name: string): Column | undefined {
    const column = ownColumnNames[name]
    return column && (this.Data?.columns[column] ?? new Float64Array())
  }

  GetOtherSymolCacheData(name: string, args: readonly ScriptValue[] = []): Column | undefined {
    const symbol = String(args[0] ?? '').toLowerCase()
    if (args.length === 0 || symbol === this.Symbol.toLowerCase())
      return this.GetSymbolCacheData(name)
    const column = columnNames[name]
    return column && (this.OtherSymbolData.get(symbol)?.columns[column] ?? this.GetDrawNull())
  }

  GetLatestCacheData(id: number): number | null {
    const field = latestFields[id]
    return (field && this.LatestData?.[field]) || null
  }

  GetFinanceCacheData(id: ScriptValue | undefined, position: ScriptPosition): Column | number {
    const job = GetFinnanceJobID(id)
    if (job === undefined) throw new ScriptError(`不支持FINANCE(${id})`, position)
    return this.FinanceData.get(job) ?? this.GetDrawNull()
  }

  GetTotalBarsCount(): number {
    return this.Data?.length ?? 0
  }

  /** One empty entry a bar. */
  GetDrawNull(): Column {
    return new Float64Array(this.GetTotalBarsCount()).fill(NaN)
  }

  CODELIKE(prefix: string): number {
    return Number(this.Symbol.startsWith(prefix))
  }

  NAMELIKE(prefix: string): number {
    return Number(this.Name.startsWith(prefix))
  }

  /** The value of a column on a date; null without a bar of that date. */
  REFDATE(column: Column, date: number): number | null {
    const index = this.Data?.Data.findIndex((bar) => bar.Date === date) ?? -1
    return column[index] ?? null
  }

  /** A literal's value, or that of the argument whose name the node is. */
  ReadArgumentValue(node: ExpressionNode): { Value: number | string } | { Error: string } {
    if (node.Type === 'Literal') return { Value: node.Value }
    if (node.Type !== 'Identifier') return { Error: `can't read ${node.Type}, type error.` }
    const argument = this.Arguments.find(({ Name }) => Name === node.Name)
    return argument ? { Value: argument.Value } : { Error: `can't read ${node.Name}` }
  }
}
