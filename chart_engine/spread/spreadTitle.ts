/*
 * Writes the title row in the frames of a spread chart. Draw takes the point under the cursor and
 * writes its date, then the formula with its value in frame 0, or the prices of both legs in
 * another frame; where there is no value it writes a fixed caption instead. The texts of the
 * formula and the date come from functions that need no canvas.
 */
import { toFixed } from '@/dictionaries/format/numbers'
import { evenValue, type SpreadFormula } from '@/dictionaries/series/spread'
import { FormatDateString, FormatTimeString } from '../format/times'
import { GetDevicePixelRatio } from '../pixel'
import { ChartStyleResource as style } from '../style/resource'
import type { ChartTitle } from '../title/chartTitle'
import { KLineTitle } from '../title/klineTitle'
import { TitleText } from '../title/titleText'
import type { Pen, WindowFrame } from '../types'
import type { SpreadChart, SpreadPoint } from './spreadChart'

/** CSS pixels. */
const INDENT = 4
/**
 * Looked up by the frame's Identify; a frame beyond these gets an empty caption.
 */
const CAPTIONS = ['价差曲线图', '多空走势叠加图']

/**
 * With usual values 1 and 0, a factor of 2 and an addend of -5 turn A into "[2*A-5]". A negative
 * addend brings its own sign, so a plus is added only from 0 upwards.
 */
function legText(name: string, multiplier: number, addend: number, usual: [number, number]) {
  const product = multiplier === usual[0] ? name : `${multiplier}*${name}`
  return addend === usual[1] ? `[${product}]` : `[${product}${addend < 0 ? '' : '+'}${addend}]`
}

/** "[2*A+10]/[B]:"; what is as usual is left out. */
export function GetStockStr(
  chart: Pick<
    SpreadChart,
    'CalculateParams' | 'DefaultCalculateParams' | 'StockName1' | 'StockName2'
  >,
): string {
  const { CalculateParams: now, DefaultCalculateParams: usual } = chart
  const long = legText(chart.StockName1, now.multiW, now.multiC, [usual.multiW, usual.multiC])
  const short = legText(chart.StockName2, now.shortW, now.shortC, [usual.shortW, usual.shortC])
  return `${long}${isDifference(now) ? '-' : '/'}${short}:`
}

/**
 * An even value of 0 marks a formula that subtracts its legs; any other is written as a quotient.
 */
const isDifference = (formula: SpreadFormula) => evenValue(formula) === 0

/** "2024/03/15 09:30" of "20240315 930". */
export function GetDateStr(dateTime: string | undefined): string {
  if (!dateTime) return ''
  const [date, time] = dateTime.split(' ')
  const day = FormatDateString(date).replaceAll('-', '/')
  return time ? `${day} ${FormatTimeString(time, 'HH:MM')}` : day
}

/** The titles of a spread chart: the formula with its value, and the prices of both legs. */
export class SpreadTitlePainting implements ChartTitle<SpreadChart> {
  readonly ClassName = 'SpreadTitlePainting'
  IsDynamic = true
  IsShow = true
  CursorIndex = 0

  constructor(public Frame: WindowFrame) {}

  Draw(pen: Pen, chart: SpreadChart): null {
    if (!this.IsShow) return null
    const border = this.Frame.ChartBorder
    const left = border.GetLeft() + INDENT * GetDevicePixelRatio()
    const middle = border.GetTop() + border.TitleHeight / 2
    const text = new TitleText(pen, left, middle, border.GetRight(), style.TitleFont)
    const point = chart.SpreadData[chart.cursorDataIndex]
    // This covers both an index without a point and a point without a value. A Close of 0 still
    // counts as a value, which a test for truth would lose.
    if (point?.Close === undefined) {
      text.DrawText(CAPTIONS[this.Frame.Identify] ?? '', style.FrameTitleTextColor)
      return null
    }
    text.DrawText(GetDateStr(point.DateTime), style.FrameTitleTextColor)
    if (this.Frame.Identify === 0) this.drawSpread(text, chart, point.Close)
    else this.drawLegs(text, chart, point)
    return null
  }

  private drawSpread(text: TitleText, chart: SpreadChart, value: number) {
    text.DrawText(GetStockStr(chart), style.FrameTitleTextColor)
    // The colour depends on the formula's even value, the same one that decides between "-" and
    // "/" in the text.
    const color = KLineTitle.GetColor(value, evenValue(chart.CalculateParams))
    text.DrawText(toFixed(value, chart.Px_precision ?? 2), color)
  }

  private drawLegs(text: TitleText, chart: SpreadChart, { Data1, Data2 }: SpreadPoint) {
    const { StockName1, StockName2, Symbol1Precision, Symbol2Precision } = chart
    // Only a missing price becomes "--"; a price of 0 is written as a number. The colours here
    // tell the two legs apart, not a rise from a fall.
    text.DrawText(`${StockName1} ${Data1?.toFixed(Symbol1Precision) ?? '--'}`, style.UpTextColor)
    text.DrawText(`${StockName2} ${Data2?.toFixed(Symbol2Precision) ?? '--'}`, style.DownTextColor)
  }
}
