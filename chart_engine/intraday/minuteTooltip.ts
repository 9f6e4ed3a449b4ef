/*
 * Draws a small box with the values of the point under the cross cursor. One function turns the
 * point into lines of label, value and colour; the paint class decides whether to show them,
 * measures them and places the box in the corner away from the cursor. Everything is worked out
 * anew on each draw, and nothing is kept between draws.
 */
import { IsET, IsForeignCurrency } from '@/dictionaries/market/keyTests'
import type { ExtensionPaint, REDarorContainer } from '../container/redarorContainer'
import { changeRate } from '../data/prices'
import type { Subject } from '../data/subject'
import { GetfloatPrecision } from '../format/precision'
import { FormatDateString, FormatTimeString } from '../format/times'
import { FormatValueString, FromatIntegerString } from '../format/values'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import { ChartTextResource } from '../style/texts'
import { KLineTitle } from '../title/klineTitle'
import type { Pen, PriceBar } from '../types'

/** CSS pixels. */
const LINE_HEIGHT = 18
const PADDING = 6

/** A label, its value and the value's colour. Dates and times have no label. */
export type TooltipLine = [label: string, value: string, color: string]

/**
 * Lets 0 through as a real value, which a plain truth test would drop; null and undefined fail.
 */
const isNumber = (value: number | null | undefined): value is number => typeof value === 'number'

/** What one minute point says, line by line. */
function minuteTooltipLines(point: PriceBar, subject: Subject): TooltipLine[] {
  const { Symbol, LanguageID, base } = subject
  const decimals = GetfloatPrecision(subject, Symbol)
  // Auction points hold their figures in Before, so price, volume and amount are taken from there
  // when it exists.
  const { Close, Vol, Amount } = point.Before ?? point
  const plain = style.DefaultTextColor
  // A missing reference becomes NaN, and no comparison with NaN finds a rise or a fall.
  const colorOf = (value: number, reference = base) => KLineTitle.GetColor(value, reference ?? NaN)
  const lines: TooltipLine[] = []
  const add = (key: string, value: string, color = plain) =>
    lines.push([ChartTextResource.GetText(key, LanguageID), value, color])

  const [date, time] = (point.DateTime ?? '').split(' ')
  // Both halves are needed: a DateTime without a space yields no time, and the two lines are left
  // out together.
  if (date && time) {
    lines.push(['', FormatDateString(date), plain], ['', FormatTimeString(time), plain])
  }
  const price = Close ?? NaN
  add('Tooltip-Price', isNumber(Close) ? price.toFixed(decimals) : '--', colorOf(price))
  // Auction points, foreign currencies and securities for which IsET holds get no average line.
  const hasAverage = !point.Before && !IsForeignCurrency(Symbol) && !IsET(Symbol)
  if (hasAverage && isNumber(point.AvPrice))
    add('Tooltip-AvPrice', point.AvPrice.toFixed(decimals), colorOf(point.AvPrice))
  const change = changeRate(price, base) ?? NaN
  // The change is already relative to the previous close, so its colour is judged against 0 and
  // not against base.
  add('Tooltip-Increase', `${FormatValueString(change, 2, LanguageID)}%`, colorOf(change, 0))
  if (isNumber(Vol)) add('Tooltip-Vol', FromatIntegerString(Vol, 2, LanguageID))
  if (isNumber(Amount)) add('Tooltip-Amount', FormatValueString(Amount, 2, LanguageID))
  if (isNumber(point.Position))
    add('Tooltip-Position', FormatValueString(point.Position, 2, LanguageID))
  return lines
}

/** Writes the point under the cross cursor into a corner of the chart that the cursor is not in. */
export class MinuteTooltipPaint implements ExtensionPaint {
  readonly IsDynamic = true
  readonly DrawAfterTitle = true

  constructor(private readonly chart: REDarorContainer) {}

  Draw(pen: Pen): void {
    const { chart } = this
    // A data window beside the chart says the same.
    const isWanted = chart.IsShowTooltip && !chart.KLineInfoBoard
    const point = chart.cursorRecord
    // Status must be 1 as well as the cursor having a record, otherwise nothing is drawn.
    if (isWanted && point && chart.ChartCorssCursor?.Status === 1) this.DrawTooltipData(pen, point)
  }

  DrawTooltipData(pen: Pen, point: PriceBar): void {
    const { chart } = this
    const ratio = GetDevicePixelRatio()
    const lines = minuteTooltipLines(point, chart.subject)
    // The font has to be set before the widths are measured, since measureText uses the pen's
    // current font.
    pen.font = style.TooltipPaint.TitleFont
    pen.textAlign = 'left'
    pen.textBaseline = 'top'
    // One sample text sets the width of the label column, so all labelled values start at the same
    // x.
    const labelWidth = pen.measureText('擎: ').width
    const valueWidth = Math.max(...lines.map(([, value]) => pen.measureText(value).width))
    const width = labelWidth + valueWidth + 2 * PADDING * ratio
    // Six lines at a ratio of 1 give 6 * 18 + 6 = 114 pixels.
    const height = (lines.length * LINE_HEIGHT + PADDING) * ratio

    const border = chart.Frame.main.ChartBorder
    // A cursor without an X counts as left, which sends the box to the right.
    const isCursorLeft = (chart.cursor.point.X ?? 0) < border.GetLeft() + border.GetWidth() / 2
    // The half pixel puts a line of width 1 on the centre of a pixel, so the border is not smeared
    // over two.
    const left = Math.round(isCursorLeft ? border.GetRight() - width : border.GetLeft()) + 0.5
    const top = Math.round(border.GetTopTitle()) + 0.5
    pen.fillStyle = style.TooltipBGColor
    pen.fillRect(left, top, width, height)
    pen.strokeStyle = style.FrameBorderPen
    pen.lineWidth = ratio
    pen.strokeRect(left, top, width, height)

    const x = left + PADDING * ratio
    lines.forEach(([label, value, color], i) => {
      const y = top + (PADDING / 2 + i * LINE_HEIGHT) * ratio
      pen.fillStyle = style.DefaultTextColor
      pen.fillText(label, x, y)
      pen.fillStyle = color
      // Dates and times have no label and start at the left edge of the text instead of in the
      // value column.
      pen.fillText(value, label ? x + labelWidth : x, y)
    })
  }
}
