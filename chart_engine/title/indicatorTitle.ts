import type { REDarorContainer } from '../container/redarorContainer'
import { FormatValueString } from '../format/values'
import { OverlayKLinePaint } from '../paint/overlayKLinePaint'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import {
  REDAROR_EVENT_ID as EVENT,
  type EventRegistration,
  type Pen,
  type TitleLine,
  type WindowFrame,
} from '../types'
import { tellListener, type ChartTitle, type TitleResult } from './chartTitle'
import { TITLE_ROW } from './klineTitle'
import { TitleText } from './titleText'

/** Room for the button that changes a window's indicator, in CSS pixels. */
const BUTTON_ROOM = 20
const LEFT_PADDING = 6

/** The values of one paint, as the title of its window writes them. */
export class TitleLineData implements TitleLine {
  DataType?: number
  /** 1 shortens large values, 2 writes them with the decimals of the price. */
  StringFormat = 1
  FloatPrecision = 2

  constructor(
    public Data: ArrayLike<number>,
    public Name: string,
    public Color: string,
    public Value?: number,
  ) {}

  text(index: number, priceDecimals: number, language: number): string {
    const value = this.Data[index]
    if (value === undefined || isNaN(value)) return ''
    return this.StringFormat === 2
      ? value.toFixed(priceDecimals)
      : FormatValueString(value, this.FloatPrecision, language)
  }
}

/** Name, parameters and values of a window's indicator. */
export class DynamicChartTitlePainting implements ChartTitle<REDarorContainer> {
  readonly ClassName: string = 'DynamicChartTitlePainting'
  IsDynamic = true
  IsShow = true
  CursorIndex = 0
  OnDrawEvent?: EventRegistration | null

  constructor(
    public Frame: WindowFrame,
    private readonly chart: Pick<REDarorContainer, 'ChartPaint' | 'WindowIndex'>,
  ) {}

  /** "MACD(12,26,9)"; nothing for a window without an indicator. */
  get Title(): string {
    const { Name = '', Arguments = [] } = this.chart.WindowIndex[this.Frame.Identify] ?? {}
    return Arguments.length > 0 ? `${Name}(${Arguments.map(({ Value }) => Value).join(',')})` : Name
  }

  /** What the paints of its window have to say. */
  get Data(): TitleLine[] {
    const paints = this.chart.ChartPaint.filter(({ ChartFrame }) => ChartFrame === this.Frame)
    return paints.flatMap(({ TitleLine = [] }) => TitleLine)
  }

  Draw(pen: Pen, chart: REDarorContainer): TitleResult | null {
    const border = this.Frame.ChartBorder
    const isMain = this.Frame.Identify === 0
    const isEmpty = !isMain && !chart.HasData
    if (!this.IsShow || border.TitleHeight <= 0 || isEmpty) return null
    tellListener(this, chart.cursorRecord)
    const ratio = GetDevicePixelRatio()
    // The indicator's row is the last one of the title.
    const middle = border.GetTopTitle() - (TITLE_ROW * ratio) / 2
    const left = border.GetLeft() + LEFT_PADDING * ratio
    const right = Math.min(border.GetRight(), chart.toolbars.titleEnd(this.Frame))
    const text = new TitleText(pen, left, middle, right, style.TitleFont)
    if (isMain && !(chart.HasData && chart.ShowMainFrameIndex)) {
      chart.mapEvent.fire(EVENT.DRAW_TITLE, { x: 0, y: 0, show: false })
      this.drawOverlays(text, chart)
      return null
    }
    // In a narrow chart the name stands without its parameters.
    const { Title } = this
    if (!text.DrawText(Title, style.FrameTitleTextColor))
      text.DrawText(Title.split('(')[0]!, style.FrameTitleTextColor)
    const position = { x: text.Left / ratio, y: (middle - (TITLE_ROW * ratio) / 2) / ratio }
    text.Left += this.buttonRoom(chart, isMain, position) * ratio
    // Where the room is short, the names of overlays matter more than the last averages.
    if (isMain) this.drawOverlays(text, chart)
    const decimals = chart.Px_precision ?? 2
    for (const line of this.Data) {
      const value = line.text(chart.cursorDataIndex, decimals, chart.LanguageID)
      if (value && !text.DrawText(`${line.Name}:${value}`, line.Color)) break
    }
    return isMain ? null : { Name: Title, Identify: this.Frame.Identify, position }
  }

  /** Which colour is whose, and the price under the cursor. */
  private drawOverlays(text: TitleText, chart: REDarorContainer) {
    for (const paint of chart.OverlayChartPaint) {
      if (!(paint instanceof OverlayKLinePaint) || !paint.Title) continue
      const price = paint.closeBeside(chart.cursorDataIndex)?.toFixed(paint.Px_precision ?? 2)
      if (!text.DrawText(price ? `${paint.Title}:${price}` : paint.Title, paint.Color)) return
    }
  }

  /** Whoever places a button beside the name says how much room it takes. */
  private buttonRoom(
    chart: REDarorContainer,
    isMain: boolean,
    position: { x: number; y: number },
  ): number {
    if (!isMain) return chart.mapEvent.has(EVENT.DRAW_INDEX_TITLE) ? BUTTON_ROOM : 0
    const room = chart.mapEvent.fire(EVENT.DRAW_TITLE, { ...position, show: true })
    return typeof room === 'number' ? room : 0
  }
}

/** The title of a main window whose listener is that of the chart, not of its indicators. */
export class InterbankRateDynamicChartTitlePainting extends DynamicChartTitlePainting {
  override readonly ClassName = 'InterbankRateDynamicChartTitlePainting'
}
