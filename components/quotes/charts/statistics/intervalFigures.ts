/*
 * Works out the statistics of a selected interval and turns them into labelled texts.
 * `intervalFigures` has `measure` compute the raw numbers, formats them into rows in display
 * order, and then drops the rows that do not suit the kind of chart or security. `intervalDates`
 * separately names the first and last point. Nothing is kept between calls. The labels also serve
 * as keys: the lists that pick rows must spell them just as the rows do.
 */
import type { PriceBar } from '@/chart_engine'
import { changeChineseUnit, formatNumberByPrecision, toFixed } from '@/dictionaries/format/numbers'
import { percentOf } from '@/dictionaries/market/values'
import { formatNumberTime } from '@/dictionaries/time/dates'
import type { IntervalSelection } from '../hub/types'

/** One line of the statistics. */
export interface IntervalFigure {
  label: string
  text: string
  /** Gives the text its colour: above 0 that of a rise, below it that of a fall. */
  sign?: number
}

/**
 * Missing, infinite and `NaN` values count as 0, so that one gap in the data does not spoil a sum.
 */
const numberOf = (value: unknown) => (Number.isFinite(value) ? (value as number) : 0)
const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)

/** A minute has one price, its close. */
function measure({ type, data }: IntervalSelection) {
  const isBars = type !== 'trend'
  const all = (field: keyof PriceBar) => data.map((bar) => numberOf(bar[field]))
  // Missing prices are left out, not counted as 0, which would become a false lowest price. If
  // none remain, `Math.max` and `Math.min` give infinities, which `price` later shows as dashes.
  const prices = (field: 'High' | 'Low' | 'Close') =>
    data.map((bar) => bar[isBars ? field : 'Close']).filter((price) => typeof price === 'number')
  // Compares the close with another field of the same bar: 1 counts closes above it, -1 those
  // below, 0 equal ones.
  const count = (field: 'YClose' | 'Open', sign: number) =>
    data.filter((bar) => Math.sign(numberOf(bar.Close) - numberOf(bar[field])) === sign).length

  const first = data[0]!
  const closes = prices('Close')
  // Bars start from the close before the interval, so the first bar's own move counts too. If that
  // is 0 or missing, its open stands in. Minutes start from their first close.
  const start = numberOf(isBars ? first.YClose || first.Open : closes[0])
  const end = numberOf(closes.at(-1))
  const [highest, lowest] = [Math.max(...prices('High')), Math.min(...prices('Low'))]
  // A start of 0 has no meaningful percentage, so the rate is 0.
  const ofStart = (difference: number) => (start ? percentOf(difference, start) : 0)
  return {
    start,
    end,
    highest,
    lowest,
    mostVolume: Math.max(...all('Vol')),
    leastVolume: Math.min(...all('Vol')),
    rises: count('YClose', 1),
    falls: count('YClose', -1),
    upBars: count('Open', 1),
    downBars: count('Open', -1),
    flatBars: count('Open', 0),
    average: sum(closes) / closes.length,
    change: end - start,
    rate: ofStart(end - start),
    amplitude: ofStart(highest - lowest),
    volume: sum(all('Vol')),
    amount: sum(all('Amount')),
  }
}

/**
 * Minutes have neither candles nor a rise or fall of their own, so these labels are left out for
 * them.
 */
const OF_BARS_ALONE = ['上涨', '下跌', '阳线', '阴线', '平线']
const OF_FUNDS = ['起始', '终止', '最高', '最低', '上涨', '下跌', '涨幅', '振幅']

interface SecurityTraits {
  isFund?: boolean
  /** Markets abroad, and a user's own index, count single shares. */
  isDealtInLots?: boolean
}

/** The statistics of a selection, in the order in which they are shown. */
export function intervalFigures(
  selection: IntervalSelection,
  { isFund = false, isDealtInLots = true }: SecurityTraits = {},
): IntervalFigure[] {
  // `measure` relies on a first point, so an empty selection has to end here.
  if (!selection.data.length) return []
  const of = measure(selection)
  const price = (value: number) =>
    Number.isFinite(value) ? formatNumberByPrecision(value, selection.px_precision || 2) : '--'
  // Compares the prices as they are shown, not the raw ones. With two decimals, 10.004 over a
  // start of 10 reads 10.00 and gets no colour.
  const aboveStart = (value: number) => Number(price(value)) - Number(price(of.start))
  const large = (value: number) => String(changeChineseUnit(Number(value.toFixed(2))))
  // Without a lot size the volume stays as it is; with 100, a volume of 10,500 becomes 105.
  const lots = (volume: number) => large(volume / (selection.sharesPerHand || 1))
  const percent = (value: number) => `${toFixed(value, 2)}%`
  const volume = large(Math.round(of.volume))

  // The third item only sets the colour. It is fixed for the two candle counts, whatever their
  // number.
  const rows: [label: string, text: string, sign?: number][] = [
    ['起始', price(of.start)],
    ['终止', price(of.end)],
    ['最高', price(of.highest), aboveStart(of.highest)],
    ['最低', price(of.lowest), aboveStart(of.lowest)],
    ['天量', lots(of.mostVolume)],
    ['地量', lots(of.leastVolume)],
    ['上涨', `${of.rises}根`],
    ['下跌', `${of.falls}根`],
    ['阳线', `${of.upBars}根`, 1],
    ['阴线', `${of.downBars}根`, -1],
    ['平线', `${of.flatBars}根`],
    ['均价', price(of.average)],
    ['涨幅', percent(of.rate), of.rate],
    ['涨跌额', price(of.change), of.change],
    ['振幅', percent(of.amplitude)],
    isDealtInLots ? ['总手', `${volume}手`] : ['总量', volume],
    ['金额', large(of.amount)],
  ]
  // The chart type is tested first, so the choice for funds applies to bars alone.
  const isShown = (label: string) =>
    selection.type === 'trend'
      ? !OF_BARS_ALONE.includes(label)
      : !isFund || OF_FUNDS.includes(label)
  return rows
    .filter(([label]) => isShown(label))
    .map(([label, text, sign]) => ({ label, text, sign }))
}

/** When a selection begins and ends: bars by their day, minutes by day and time. */
export function intervalDates({ type, data }: IntervalSelection): [start: string, end: string] {
  // Day and time are joined into one number: 20240102 and 931 make 202401020931, shown as 01-02
  // 09:31. A missing time counts as midnight.
  const textOf = (point: PriceBar | undefined) =>
    point && type === 'trend'
      ? formatNumberTime(point.Date * 10_000 + (point.Time ?? 0), 'MM-dd HH:mm')
      : point && formatNumberTime(point.Date, 'yyyy-MM-dd')
  return [textOf(data[0]) ?? '', textOf(data.at(-1)) ?? '']
}
