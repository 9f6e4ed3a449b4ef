/*
 * Turns one bar into the markup of a floating box, together with the box's size. The caller sets
 * Value, the security and the language, then calls Operator, which gathers lines for date, prices
 * and volumes, joins them into Text and derives Height from their number. The lines share one
 * pattern of label and coloured value, and their words are looked up in LanguageID at that moment.
 */
import type { StockCodeKey } from '@/contract/security'
import { IsForeignCurrency, IsSHSZStockA } from '@/dictionaries/market/keyTests'
import { IsForeignBond, IsGlobalForeignCurrency } from '@/dictionaries/market/recordTests'
import { ChartLanguage, ChartWeekdayKeys } from '../constants/languages'
import { IsMinutePeriod, IsSecondPeriod } from '../constants/periods'
import { FormatDateString, FormatTimeString, weekdayOf } from '../format/times'
import { FormatValueString } from '../format/values'
import { ChartStyleResource as style } from '../style/resource'
import { ChartTextResource } from '../style/texts'
import type { PriceBar, TooltipData } from '../types'

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
/**
 * Replaces in a single pass, so the ampersands it puts in are not escaped again: "<b>" becomes
 * "&lt;b&gt;".
 */
const escapeMarkup = (text: string) => text.replace(/[&<>"]/g, (sign) => ENTITIES[sign]!)

const LINE_HEIGHT = 20
const PADDING = 10
/**
 * Sets the order of the lines. Each name is both a field of the bar and the end of a text key, as
 * in "Tooltip-Open".
 */
const PRICES = ['Open', 'High', 'Low', 'Close'] as const

/** Writes one bar as the text of a floating box. */
export class KLineTooltipFormat {
  Value: TooltipData | null = null
  Symbol = ''
  StockCodeKey?: StockCodeKey
  /**
   * The colours are read from the style when the object is made; a later change of style does not
   * reach them.
   */
  UpColor = style.UpTextColor
  DownColor = style.DownTextColor
  UnchagneColor = style.UnchagneTextColor
  VolColor = style.DefaultTextColor
  AmountColor = style.DefaultTextColor
  LanguageID: number = ChartLanguage.CN
  LineCount = 0
  Width = 120
  Height = 150
  Text = ''

  Operator(): boolean {
    const bar = this.Value?.Data
    // Text and sizes keep what an earlier bar left, so they count only after true.
    if (!bar) return false
    this.Width = this.LanguageID === ChartLanguage.EN ? 180 : 120
    const lines = [this.dateLine(bar), ...this.priceLines(bar), ...this.volumeLines(bar)]
    const paint = this.Value!.ChartPaint
    // Added before the lines are counted, so the title makes the box one line higher.
    if (paint?.Name === 'Overlay-KLine' && 'Title' in paint) lines.unshift(titleLine(paint.Title))
    this.Text = lines.join('')
    this.LineCount = lines.length
    // Five lines give 20 * 5 + 10 = 110.
    this.Height = LINE_HEIGHT * this.LineCount + PADDING
    return true
  }

  GetColor(value: number, yClose: number): string {
    if (value > yClose) return this.UpColor
    // NaN fails both comparisons, so a missing price or previous close gets the unchanged colour.
    return value < yClose ? this.DownColor : this.UnchagneColor
  }

  private dateLine(bar: PriceBar): string {
    const series = this.Value!.ChartPaint?.Data
    const period = series && 'Period' in series ? series.Period : 0
    const date = FormatDateString(bar.Date)
    return line(date, this.timeOf(bar, period), style.DefaultTextColor)
  }

  private timeOf(bar: PriceBar, period: number): string {
    if (IsMinutePeriod(period, true)) return FormatTimeString(bar.Time)
    if (IsSecondPeriod(period)) return FormatTimeString(bar.Time, 'HH:MM:SS')
    return this.word(ChartWeekdayKeys[weekdayOf(bar.Date)]!)
  }

  private priceLines(bar: PriceBar): string[] {
    // A precision of 0 is kept; only a missing one becomes 2.
    const decimals = bar.Px_precision ?? 2
    return PRICES.map((name) => {
      const price = bar[name] ?? NaN
      const text = isNaN(price) ? '--' : price.toFixed(decimals)
      return line(this.word(`Tooltip-${name}`), text, this.GetColor(price, bar.YClose ?? NaN))
    })
  }

  private volumeLines({ Vol, Amount, FlowCapital }: PriceBar): string[] {
    const key = this.StockCodeKey
    const hasVolume = !(
      IsForeignCurrency(key ?? this.Symbol) ||
      IsForeignBond(key) ||
      IsGlobalForeignCurrency(key)
    )
    const lines: string[] = []
    const add = (word: string, value: string, color: string) =>
      lines.push(line(this.word(word), value, color))
    // A volume of zero is left out like a missing one, and so is an amount.
    if (hasVolume && Vol)
      add('Tooltip-Vol', FormatValueString(Vol, 2, this.LanguageID), this.VolColor)
    if (hasVolume && Amount)
      add('Tooltip-Amount', FormatValueString(Amount, 2, this.LanguageID), this.AmountColor)
    // The share of the floating capital that was traded: 500000 of 20000000 gives "2.50%". It does
    // not depend on hasVolume, and a missing volume counts as 0.
    if (FlowCapital && FlowCapital > 0 && IsSHSZStockA(this.Symbol))
      add(
        'DivTooltip-Exchange',
        `${(((Vol ?? 0) / FlowCapital) * 100).toFixed(2)}%`,
        this.AmountColor,
      )
    return lines
  }

  private word(key: string) {
    return ChartTextResource.GetText(key, this.LanguageID)
  }
}

/**
 * Puts its arguments into the markup unchanged, so a text from outside must pass through
 * escapeMarkup first.
 */
const line = (label: string, value: string, color: string) =>
  `<span class="tooltip-con">${label}</span>` +
  `<span class="tooltip-num" style="float:right;color:${color}">${value}</span><br/>`

/** The name of a security comes from outside: it is text, never markup. */
const titleLine = (title: unknown) =>
  `<div style="text-align:center;font:12px 微软雅黑">${escapeMarkup(String(title))}</div>`
