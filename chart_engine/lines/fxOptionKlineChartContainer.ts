import { KLineChartContainer } from '../kline/klineChartContainer'
import type { KLinePaint } from '../paint/klinePaint'
import type { FxLineOption, KLineDataPacket, PriceBar, ServerValue } from '../types'
import { FieldLine, type LineBar } from './fieldLine'

const numberOf = (value?: ServerValue) =>
  value === undefined || value === null || value === '' ? undefined : Number(value)

/** The history of one security as lines, one for each of its prices: bid and offer, a rate and its mean. */
export class FxOptionKlineChartContainer extends KLineChartContainer {
  override ClassName = 'FxOptionKlineChartContainer'
  fxLineOptions: readonly FxLineOption[] = []
  /** Takes the settings that every chart of bars has, and is never drawn. */
  private candles!: KLinePaint

  override CreateMainKLine(): void {
    super.CreateMainKLine()
    this.candles = this.ChartPaint.pop() as KLinePaint
  }
  override get mainPaint(): KLinePaint {
    return this.candles
  }
  private get lines(): FieldLine[] {
    return this.ChartPaint as FieldLine[]
  }

  override SetData(packet: KLineDataPacket): void {
    const options = packet.fxLineOptions ?? []
    // Indicators need prices that these bars don't have.
    this.WindowIndex = []
    this.ChartPaint = options.map(({ id }) => new FieldLine(this.Frame.main, id))
    this.dress(options)
    super.SetData({ ...packet, px_precision: packet.px_precision ?? 2 })
  }

  override readDays(packet: KLineDataPacket): PriceBar[] {
    return this.FormatFxOptionKlineData(packet)
  }

  FormatFxOptionKlineData(packet: KLineDataPacket): LineBar[] {
    const { data = [], fields = [], symbol: name } = packet
    const Px_precision = packet.px_precision ?? this.Px_precision ?? 2
    return data.map((row) => {
      const read = (field: string) => numberOf(row[fields.indexOf(field)])
      const values = Object.fromEntries(this.fxLineOptions.map(({ id }) => [id, read(id)]))
      const preclose_px = read('preclose_px')
      return { ...values, Date: read('min_time')!, preclose_px, name, Px_precision }
    })
  }

  override BindMainData(): void {
    super.BindMainData()
    for (const line of this.lines) line.bind(this.shownSeries!.Data as LineBar[])
  }

  /** New colours and marks for the lines, by their indexes. */
  ChangeFxLineChartOptions(options: readonly FxLineOption[]): void {
    this.dress(options)
    this.refreshView()
  }

  private dress(options: readonly FxLineOption[]) {
    this.fxLineOptions = options
    this.lines.forEach((line, index) => {
      line.Color = options[index]?.color ?? line.Color
      line.IsShow = options[index]?.isShow ?? false
    })
  }

  /** The cursor stands on the first line that is shown. */
  override closeAt(index: number): number | undefined {
    const leading = this.lines.find(({ IsShow }) => IsShow)
    const bar = this.shownSeries?.Data[index] as LineBar | undefined
    return leading && (bar?.[leading.LineName] as number | undefined)
  }

  /** The first line also stands for the day, where its change is told. */
  override get cursorRecord(): PriceBar | undefined {
    const bar = super.cursorRecord as LineBar | undefined
    const Close = this.closeAt(this.cursorDataIndex)
    return bar && { ...bar, Close, YClose: bar.preclose_px as number | undefined }
  }
}
