/*
 * Writes the line of text above an intraday chart and tells a listener which point it speaks of.
 * Draw picks the point under the cursor or the newest one, collects coloured parts from two
 * generators and writes them from left to right until one does not fit. The chart's own name and
 * prices appear on the quote page only, while overlays are named on every screen. OnlyDrawTitle is
 * a separate, shorter path that does not use these parts.
 */
import { Feature } from '@/dictionaries/features'
import { toFixed } from '@/dictionaries/format/numbers'
import { IsET, IsETShowAvPrice, IsIndex, IsSHSZ } from '@/dictionaries/market/keyTests'
import type { REDarorContainer } from '../container/redarorContainer'
import { changeRate } from '../data/prices'
import { GetfloatPrecision } from '../format/precision'
import { FormatDateString } from '../format/times'
import type { BaseFrame } from '../frame/windowFrame'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import { ChartTextResource } from '../style/texts'
import { tellListener, type ChartTitle } from '../title/chartTitle'
import { KLineTitle } from '../title/klineTitle'
import { TitleText } from '../title/titleText'
import type { EventRegistration, Pen, WindowFrame } from '../types'
import type { DaySubject } from './daySubject'
import type { MinuteOverlay } from './minuteOverlays'

/** CSS pixels. */
const LEFT = 10
/**
 * The title bar is this high at most; a lower top edge makes it lower too.
 */
const HEIGHT = 20
const BUTTON_PADDING = 8
/** A narrower edge above the chart has no room for a title. */
const LEAST_TOP = 15

/**
 * In these trading states the title leaves out the average price.
 */
const SUSPENDED = new Set(['SUSP', 'STOPT'])

/** What the title tells besides the subject. */
interface Chart extends REDarorContainer<BaseFrame> {
  readonly subject: DaySubject
  IsFundTrend: boolean
  TradeStatus: string
  TradeStatusName: string
  DelayText: string
}

type TitlePart = [text: string, color: string]

/** The overlays at an index, or each at its newest point: one market may trade on when another has closed. */
function* overlayParts(chart: Chart, index?: number): Generator<TitlePart> {
  for (const overlay of chart.OverlayChartPaint as MinuteOverlay[]) {
    if (!overlay.Symbol || !overlay.Title) continue
    // The search runs backwards past empty slots, so an overlay that stopped trading earlier still
    // shows its last point.
    const other = index === undefined ? overlay.Points.findLast(Boolean) : overlay.Points[index]
    const price = other?.Close?.toFixed(other.Px_precision ?? 2)
    // The price is already text here, so a price of 0 is written as "0.00"; only a missing one
    // leaves the title alone.
    yield [price ? `${overlay.Title} : ${price}` : overlay.Title, overlay.Color]
  }
}

/** Name, average and latest price of the point under the cursor, above the chart. */
export class DynamicMinuteTitlePainting implements ChartTitle<Chart> {
  readonly ClassName = 'DynamicMinuteTitlePainting'
  IsDynamic = true
  IsShow = true
  IsShowName = true
  IsShowDate = false
  CursorIndex = 0
  OnDrawEvent?: EventRegistration | null

  constructor(public Frame: WindowFrame) {}

  Draw(pen: Pen, chart: Chart): null {
    if (!this.IsShow) return null
    // Without the pointer the title speaks of the newest point, whatever is in view.
    const isChosen = chart.cursor.isOnChart
    // With no points the index is -1, which finds no record, and the parts that need a point are
    // left out.
    const index = isChosen ? chart.cursorDataIndex : chart.mainLength - 1
    const point = chart.subject.series?.Data[index]
    // Comes before the check for room, so the listener hears of the point even when no title is
    // painted; a hidden title tells nothing.
    tellListener(this, point)

    const ratio = GetDevicePixelRatio()
    const top = chart.Frame.ChartBorder.GetTop()
    const hasRoom = top >= LEAST_TOP * ratio
    // Other screens name the security themselves, but not what lies over it.
    const isPage = chart.FeatureType === Feature.QuotePage
    const parts = [
      ...(isPage ? this.ownParts(index, chart) : []),
      ...overlayParts(chart, isChosen ? index : undefined),
    ]
    if (!hasRoom || parts.length === 0) return null
    const width = chart.Frame.ChartBorder.GetChartWidth()
    const height = Math.min(top, HEIGHT * ratio)
    pen.fillStyle = style.FrameTitleBGColor
    pen.fillRect(0, 0, width, height)
    const text = new TitleText(pen, LEFT * ratio, height / 2, width, style.TitleFont)
    // The first part that does not fit ends the drawing, and the delay button is then left out as
    // well.
    for (const [words, color] of parts) if (!text.DrawText(words, color)) return null
    if (isPage && chart.DelayText) this.drawDelayButton(pen, chart.DelayText, width, height)
    return null
  }

  /** Name, price and change in one short line, for a chart without a title of its own. @public */
  OnlyDrawTitle(pen: Pen, chart: Chart): void {
    const border = this.Frame.ChartBorder
    const middle = border.GetTop() / 2
    const text = new TitleText(pen, border.GetLeft(), middle, border.GetRight(), style.TitleFont)
    if (!chart.Name || !text.DrawText(chart.Name, style.DefaultTextColor)) return
    const close = chart.cursorRecord?.Close
    const { base, Symbol } = chart.subject
    // A price or previous close that is missing or 0 leaves the name standing alone, since no
    // change can be worked out from it.
    if (!close || !base) return
    const color = KLineTitle.GetColor(close, base)
    const decimals = GetfloatPrecision(chart, Symbol)
    const change = close - base
    text.DrawText(close.toFixed(decimals), color)
    text.DrawText(`${toFixed(changeRate(close, base)!, 2)}%`, color)
    text.DrawText(toFixed(change, decimals), color)
  }

  private *ownParts(index: number, chart: Chart): Generator<TitlePart> {
    const plain = style.FrameTitleTextColor
    // An absent type code becomes an empty string, because IsIndex is given text.
    const { Symbol, SymbolTypeCode = '', Name, LanguageID, hasDates, series } = chart.subject
    const point = series?.Data[index]
    const decimals = GetfloatPrecision(chart, Symbol)
    yield [chart.TradeStatusName, plain]
    if (this.IsShowName) yield [Name, plain]
    if (point) {
      // Several days always need the date; on a single day it takes IsShowDate and a security for
      // which IsSHSZ is false.
      if (hasDates || (this.IsShowDate && !IsSHSZ(Symbol)))
        yield [FormatDateString(point.Date), plain]
      if (point.AvPrice && this.showsAverage(chart)) {
        // For an index the same field goes under another label.
        const key = IsIndex(Symbol, SymbolTypeCode) ? 'MTitle-Lead' : 'MTitle-AvPrice'
        const label = ChartTextResource.GetText(key, LanguageID)
        yield [`${label}${point.AvPrice.toFixed(decimals)}`, style.Minute.AvPriceColor]
      }
      // A point of the call auction carries its price in Before, which then takes precedence over
      // the point itself.
      const price = (point.Before ?? point).Close
      const label = chart.IsFundTrend ? '实时估值:' : '最新:'
      // A spread may stand at 0.
      if (typeof price === 'number') yield [`${label}${price.toFixed(decimals)}`, plain]
    }
  }

  private showsAverage(chart: Chart): boolean {
    // The average is told only while the second paint of the chart is shown; if there is no such
    // paint, it counts as shown.
    const isDrawn = chart.ChartPaint[1]?.IsShow ?? true
    const hasAverage = !IsET(chart.Symbol) || IsETShowAvPrice()
    return isDrawn && hasAverage && !SUSPENDED.has(chart.TradeStatus)
  }

  /**
   * Places the button at the right end of the title bar. With a ratio of 1, a chart width of 600
   * and a label 40 wide, the button is 56 wide and starts at 536, with its text at 544. No font is
   * set here, so the label is measured and written in the one the pen already holds.
   */
  private drawDelayButton(pen: Pen, label: string, chartWidth: number, height: number) {
    const padding = BUTTON_PADDING * GetDevicePixelRatio()
    const width = pen.measureText(label).width + 2 * padding
    const left = chartWidth - width - padding
    pen.fillStyle = style.trendDelayBgColor
    // A tenth of the height stays free above and below the button.
    pen.fillRect(left, height * 0.1, width, height * 0.8)
    pen.fillStyle = style.trendDelayButtonTextColor
    pen.fillText(label, left + padding, height / 2)
  }
}
