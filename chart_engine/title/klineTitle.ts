/*
 * Writes the top row of a window from left to right: name, time, four prices and the change in
 * percent, for the bar at the cursor's index. Draw takes the bar from the chart's subject, tells
 * the listener of it, and passes each piece to a TitleText, which moves its own left edge along.
 * The first piece that doesn't fit ends the row, so a narrow window loses its last values first.
 * The answer is null in every case.
 */
import type { REDarorContainer } from '../container/redarorContainer'
import { changeRate } from '../data/prices'
import { FormatValueString } from '../format/values'
import { barTimeText } from '../cursor/formats'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import { ChartTextResource } from '../style/texts'
import type { EventRegistration, Pen, WindowFrame } from '../types'
import { tellListener, type ChartTitle } from './chartTitle'
import { TitleText } from './titleText'

/** Height of a row of the title, in CSS pixels. */
export const TITLE_ROW = 20

/**
 * These names serve both as fields of the bar and as ends of the text keys, such as KTitle-Open;
 * their order is the order on screen.
 */
const PRICES = ['Open', 'High', 'Low', 'Close'] as const

type Chart = Pick<REDarorContainer, 'subject' | 'cursorDataIndex'>

/** Name, time and prices of the bar under the cursor. */
export class KLineTitle implements ChartTitle<Chart> {
  readonly ClassName = 'KLineTitlePainting'
  IsDynamic = true
  IsShow = true
  CursorIndex = 0
  OnDrawEvent?: EventRegistration | null

  constructor(public Frame: WindowFrame) {}

  /** Answers the colour of a value beside a reference. */
  static GetColor(value: number, reference: number): string {
    if (value > reference) return style.UpTextColor
    return value < reference ? style.DownTextColor : style.UnchagneTextColor
  }

  Draw(pen: Pen, chart: Chart): null {
    if (!this.IsShow) return null
    const { series, Name, LanguageID, Px_precision } = chart.subject
    const index = chart.cursorDataIndex
    const bar = series?.Data[index]
    // Comes before the checks for room and for a bar, so the listener also hears of an index
    // without one, as null.
    tellListener(this, bar)
    const border = this.Frame.ChartBorder
    const ratio = GetDevicePixelRatio()
    const middle = border.GetTop() + (TITLE_ROW * ratio) / 2
    const left = border.GetLeft() + 6 * ratio
    const text = new TitleText(pen, left, middle, border.GetRight(), style.TitleFont)
    if (!text.DrawText(Name, style.FrameTitleTextColor)) return null

    if (!bar || !text.DrawText(barTimeText(bar, series.Period), style.FrameTitleTextColor))
      return null
    // Without its own YClose a bar is measured against the close before it; the first bar has none
    // and falls back on its open. With a reference of 10, a high of 10.5 takes the up colour and a
    // low of 10 the unchanged one.
    const yClose = bar.YClose ?? series.Data[index - 1]?.Close ?? bar.Open ?? 0
    const word = (key: string) => ChartTextResource.GetText(key, LanguageID)
    for (const name of PRICES) {
      const price = bar[name]
      if (typeof price !== 'number') continue
      const value = `${word(`KTitle-${name}`)}${price.toFixed(Px_precision ?? 2)}`
      if (!text.DrawText(value, KLineTitle.GetColor(price, yClose))) return null
    }
    const change = changeRate(bar.Close ?? 0, yClose) ?? 0
    const changeText = `${word('KTitle-Increase')}${FormatValueString(change, 2)}%`
    text.DrawText(changeText, KLineTitle.GetColor(change, 0))
    return null
  }
}
