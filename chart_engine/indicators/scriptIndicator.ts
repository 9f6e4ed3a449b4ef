import type { BarSeries } from '../types/bars'
import type {
  IndicatorArgument,
  IndicatorDefinition,
  IndicatorOutput,
  LineStyle,
  ScriptChart,
  WindowIndicator,
} from '../types/indicator'
import { compileScript, type CompiledScript } from './script/compile'
import { ScriptExecutor } from './script/executor'
import { ScriptRun } from './script/run'
import { ScriptError } from './script/scriptError'
import { JSSymbolData } from './symbolData/jsSymbolData'

/** The indicator of one window: a script, its parameters and what it computed last. */
export class ScriptIndicator implements WindowIndicator {
  readonly ID: string
  readonly FloatPrecision?: number
  readonly IsPriceDifference?: boolean
  readonly HasAverages?: boolean
  readonly StringFormat?: number
  readonly YSpecificMaxMin?: { Max: number; Min: number }
  LineStyleTable?: Map<string, LineStyle>
  OutVar: IndicatorOutput[] = []
  IsNotSupported = false
  SumsAll = false
  /** Why the last run gave nothing. */
  Error: ScriptError | null = null
  private run: ScriptRun | null = null
  private host: JSSymbolData | null = null
  private isWaiting = false
  private series: BarSeries | null = null
  private version = 0
  private length = 0

  constructor(
    public Name: string,
    readonly Script: string,
    public Arguments: IndicatorArgument[],
    private readonly definition: Partial<IndicatorDefinition> = {},
  ) {
    this.ID = definition.ID ?? Name
    this.FloatPrecision = definition.FloatPrecision
    this.IsPriceDifference = definition.IsPriceDifference
    this.HasAverages = definition.HasAverages
    // What is drawn over the prices is written as they are.
    this.StringFormat = definition.StringFormat ?? (definition.IsMainIndex ? 2 : undefined)
    this.YSpecificMaxMin = definition.YSpecificMaxMin
    this.LineStyleTable = definition.LineStyleTable
  }

  static From(definition: IndicatorDefinition): ScriptIndicator {
    return new ScriptIndicator(definition.Name, definition.Script, definition.Args, definition)
  }

  /**
   * Computes `OutVar` from the series. Where a host delivers further data later, `onLateResult`
   * tells that it is there.
   */
  ExecuteScript(series: BarSeries, chart: ScriptChart, onLateResult?: () => void) {
    this.OutVar = []
    this.Error = null
    this.IsNotSupported = !this.appliesTo(chart)
    if (this.IsNotSupported) return
    this.attempt(() => {
      const script = compileScript(this.Script)
      this.SumsAll = script.sumsAll
      // Data from outside is asked for once as long as the bars stay the same.
      const isKnown = this.host?.fits(series, this.Arguments) ?? false
      if (isKnown && this.isWaiting) return
      const host = isKnown
        ? this.host!
        : new JSSymbolData(script.tree, series, chart, this.Arguments)
      this.host = host

      let isLate = false
      this.isWaiting = true
      new ScriptExecutor(script.jobs, host, () => {
        // Late data of a run that another one has followed is of no use.
        if (this.host !== host) return
        this.isWaiting = false
        this.attempt(() => this.compute(script, host, series))
        if (isLate) onLateResult?.()
      }).RunNextJob()
      isLate = true
    })
  }

  private attempt(action: () => void) {
    try {
      action()
    } catch (error) {
      if (!(error instanceof ScriptError)) throw error
      this.Error = error
      this.run = null
      this.host = null
    }
  }

  private appliesTo({ Symbol = '', Period }: ScriptChart): boolean {
    const { Period: periods, Include: symbols } = this.definition.Condition ?? {}
    return (
      (!periods || periods.includes(Period)) && (!symbols || symbols.includes(Symbol.toUpperCase()))
    )
  }

  /** Only what changed in the series since the last run is computed anew. */
  private compute(script: CompiledScript, host: JSSymbolData, series: BarSeries) {
    const isSame = this.run !== null && this.series === series
    const from = isSame ? series.ChangedSince(this.version, this.length) : 0
    this.run ??= new ScriptRun(script)
    this.run.Execute(host, series.length, from)
    this.series = series
    this.version = series.version
    this.length = series.length
    const column = (cell: number) => this.run!.Column(cell)
    this.OutVar = script.outputs.map(({ cell, second, ...output }) => ({
      ...output,
      Type: output.kind === 'line' ? 0 : 1,
      values: column(cell),
      ...(second !== undefined && { second: column(second) }),
    }))
  }
}
