/*
 * Puts charts of three engines behind one interface, so that the same loop can tick, scroll and
 * count them. Each entry of the table at the end takes a host element, builds a filled chart in it
 * and answers an object whose closures hold that chart's state. The daily charts read their bars
 * from dailyPacket, which barsOf reshapes for the two libraries. Their ticks start from the stored
 * newest bar and never from the tick before, so a run leaves no trace in the data. Extra load,
 * such as drawings or overlays, comes as functions applied to our chart once it has data.
 */
import {
  ColorType,
  createChart,
  CandlestickSeries,
  HistogramSeries,
  LineSeries,
  type IChartApi,
} from 'lightweight-charts'
import { init } from 'klinecharts'
import '@/chart_engine/toolbar/toolbar.css'
import { REDaror, REDAROR_EVENT_ID } from '@/chart_engine'
import { drawingTools } from '@/chart_engine/drawings/tools'
import { dailyPacket } from '@/chart_engine/samples/dailyBars'
import type { KLineDataPacket } from '@/chart_engine/types'
import { tickDays } from './tickDays'

/** One chart under measurement, showing about 570 of 5,000 bars with their volume. */
export interface MeasuredChart {
  /** The newest bar changes. */
  tick(price: number, volume: number): void
  /** Moves the view by one bar, back and forth. */
  scroll(step: number): void
  /** Puts the pointer at an x, in px. */
  point?: (x: number) => void
  /** Frames really drawn, where the chart can tell; else every frame counts. */
  drawn?: () => number
  /** Bars on screen. */
  visible(): number
  dispose(): void
}

/**
 * Must stay well above 560, since addDrawings reaches that far back from the newest bar.
 */
const BARS = 5000
/** Canvas pixels from one bar to the next. */
const BAR_SPACE = 2

/**
 * The date is in milliseconds of UTC; each library's adapter turns it into the form it takes.
 */
interface Bar {
  date: number
  open: number
  high: number
  low: number
  close: number
  volume: number
}

/**
 * Splits a date written as one number: 20240315 / 10000 gives 2024, 202403.15 % 100 gives 3 and
 * the last two digits 15, once the fractions are cut. Months count from zero in Date.UTC, hence m
 * - 1. The second column, the close of the day before, is skipped.
 */
function barsOf(packet: KLineDataPacket): Bar[] {
  return packet.data!.map((row) => {
    const [date, , open, high, low, close, volume] = row as number[]
    const [y, m, d] = [date! / 10000, (date! / 100) % 100, date! % 100].map(Math.trunc)
    const time = Date.UTC(y!, m! - 1, d)
    return { date: time, open: open!, high: high!, low: low!, close: close!, volume: volume! }
  })
}

/** The newest bar after a trade. */
const traded = (bar: Bar, price: number, volume: number): Bar => ({
  ...bar,
  close: price,
  high: Math.max(bar.high, price),
  low: Math.min(bar.low, price),
  volume,
})

const closeOf = ({ data }: KLineDataPacket) => Number(data!.at(-1)![5])

/** The newest bar after a trade, as a packet of ours. */
function tradeIn(packet: KLineDataPacket, price: number, volume: number): KLineDataPacket {
  // Reads the packet's own last row and leaves it as it is. A high set by one tick is therefore
  // forgotten at the next: each is held only against the stored high and low.
  const [date, before, open, high, low] = packet.data!.at(-1) as number[]
  const prices = [before!, open!, Math.max(high!, price), Math.min(low!, price), price]
  return { ...packet, data: [[date!, ...prices, volume, volume * price]] }
}

/** Draws with every tool in turn, all in view. */
function addDrawings(chart: REDaror, packet: KLineDataPacket) {
  // Takes the tools round robin, so that 50 records repeat the list if it is shorter. A tool with
  // a kept count is stored with that many points instead of its usual number.
  const rows = packet.data as number[][]
  const records = Array.from({ length: 50 }, (_, n) => {
    const { className, points, kept } = drawingTools[n % drawingTools.length]!
    const Value = Array.from({ length: kept?.count ?? points }, (_value, point) => {
      // The index must stay negative, for at() counts from the newest bar only then. The first
      // drawing starts 560 bars back; the last starts at -560 + 441 = -119, and its fifth point
      // falls at -19.
      const [Date, , , high, low] = rows.at(-560 + 9 * n + 25 * point)!
      return { DateTime: { Date: Date! }, YValue: point % 2 ? high! : low! }
    })
    return { ClassName: className, FrameID: 0, Value }
  })
  chart.CreateChartDrawPictureByStorage(records)
}

/** Adds five overlays that trade in every frame, as the main security does. */
function addOverlays(chart: REDaror) {
  // The second argument and the symbol differ for each overlay, and no symbol equals the main one,
  // 600000.XSHG.
  const packets = [1, 2, 3, 4, 5].map((n) => ({
    ...dailyPacket(BARS, 7 + n),
    symbol: `60000${n}.XSHG`,
  }))
  for (const packet of packets) chart.OverlaySymbol(packet.symbol, { Color: '#e08a1e' }, packet)
  return (change: number, volume: number) => {
    // Each overlay moves by the same share of its own stored close: a change of 1.01 takes 20 to
    // 20.2. As that close stays, changes do not compound.
    for (const packet of packets)
      chart.UpdateOverlayLastData(tradeIn(packet, closeOf(packet) * change, volume), true)
  }
}

/** The newest bars fill the width, as those of a range do. */
const inOneView = (count: number) => (chart: REDaror) => chart.SetLockKlineCount(count)

/**
 * Lengths in bars, shared by the two libraries so that both draw the same price averages.
 */
const AVERAGES = [5, 10, 20, 30, 60, 120]

/** Six averages of the price, two of the volume, and MACD: ten lines. */
const addIndicators = (chart: REDaror) => chart.ChangeIndexWindowCount(3, ['MA6', 'VOL', 'MACD'])

/** Controls are shown for whoever listens to them. */
function addToolbars(chart: REDaror) {
  const { ON_KLINE_TOOLBAR_RANGE_CHANGE, ON_KLINE_TOOLBAR_EXPORT, ON_DBCLICK_INDEXTITLE } =
    REDAROR_EVENT_ID
  for (const event of [
    ON_KLINE_TOOLBAR_RANGE_CHANGE,
    ON_KLINE_TOOLBAR_EXPORT,
    ON_DBCLICK_INDEXTITLE,
  ])
    chart.AddEventCallback({ event, callback() {} })
  chart.SetToolbarRangeSelection('20y')
}

/** Adds to a chart, and may answer what to do at a tick, given the new price as a multiple of the first. */
type Addition = (
  chart: REDaror,
  packet: KLineDataPacket,
) => void | ((change: number, volume: number) => void)

/**
 * Additions run after SetData, because they work on a chart with bars and get the very packet that
 * ticks are made from.
 */
function devuzud(host: HTMLElement, ...additions: Addition[]): MeasuredChart {
  // The first part found within the name wins. The empty part is found in every name, so it must
  // stay last: it is the fallback, and it lets the lookup go without a check.
  const colors: [part: string, color: string][] = [
    ['up-color', '#d9222a'],
    ['down-color', '#07803a'],
    ['split-line', '#e6e9ee'],
    ['bg-color', '#f6f8fa'],
    ['', '#5a6675'],
  ]
  const chart = REDaror.Init(host, (name) => colors.find(([part]) => name.includes(part))![1])
  chart.SetOption({
    Type: '历史K线图',
    Symbol: '600000.XSHG',
    Windows: [{}, { Name: 'VOL', Script: 'VOL:VOL,VOLSTICK;', Close: false }],
    Border: { Left: 0, Right: 60, Top: 0, Bottom: 25 },
    KLine: { ZoomIndex: 14 },
    KLineTitle: { IsShow: false },
    IsApiPeriod: true,
  })
  const packet = dailyPacket(BARS)
  chart.SetData(packet)
  // An addition that answers undefined becomes an empty list, which flatMap drops; a function is
  // kept and called at each tick.
  const followers = additions.flatMap((add) => add(chart, packet) ?? [])
  // Only grows, so a caller takes the difference of two readings.
  let frames = 0
  chart.AddEventCallback({ event: REDAROR_EVENT_ID.CHART_STATUS, callback: () => frames++ })
  return {
    tick(price, volume) {
      chart.UpdateLastData(tradeIn(packet, price, volume), true)
      for (const follow of followers) follow(price / closeOf(packet), volume)
    },
    scroll: (step) => {
      const container = chart.REDarorContainer!
      // The view is refreshed only if the move reports success; at an end of the data the step
      // costs no redraw.
      if (step > 0 ? container.DataMoveLeft() : container.DataMoveRight()) container.refreshView()
    },
    point: (x) => chart.REDarorContainer!.OnMouseMove(x, 200),
    drawn: () => frames,
    visible: () => chart.REDarorContainer!.viewport.count,
    dispose: () => chart.dispose(),
  }
}

/**
 * Keeps a running sum, adding the new value and taking off the one that leaves the window, so the
 * cost does not grow with the length. Before the window is full nothing leaves and the divisor is
 * the count so far: 1, 2, 3, 4 over a length of 2 give 1, 1.5, 2.5, 3.5.
 */
function mean(values: number[], length: number) {
  let sum = 0
  return values.map(
    (value, i) => (sum += value - (values[i - length] ?? 0)) / Math.min(i + 1, length),
  )
}

/**
 * Starts from the first value, then moves towards each next one by 2 / (length + 1) of the gap.
 * With a length of 9 that is a fifth: from 10, a value of 15 gives 11. An empty list gives an
 * empty list.
 */
function exponentialMean(values: number[], length: number) {
  let last = values[0]!
  return values.map((value) => (last += ((value - last) * 2) / (length + 1)))
}

/** The library has no indicators: their values are handed to it. */
function addLines(chart: IChartApi, bars: Bar[]) {
  // Panes 0 and 1 already hold price and volume; pane 2 comes with the first MACD line.
  const add = (pane: number, values: number[]) =>
    chart
      .addSeries(LineSeries, { lineWidth: 1 }, pane)
      .setData(values.map((value, i) => ({ time: seconds(bars[i]!.date), value })))
  const closes = bars.map(({ close }) => close)
  const volumes = bars.map(({ volume }) => volume)
  for (const length of AVERAGES) add(0, mean(closes, length))
  for (const length of [5, 10]) add(1, mean(volumes, length))
  // MACD is the 12-bar mean less the 26-bar one, its signal a 9-bar mean of that, and the columns
  // twice the gap between the two.
  const slow = exponentialMean(closes, 26)
  const difference = exponentialMean(closes, 12).map((value, i) => value - slow[i]!)
  const signal = exponentialMean(difference, 9)
  for (const values of [difference, signal]) add(2, values)
  const columns = difference.map((value, i) => ({
    time: seconds(bars[i]!.date),
    value: 2 * (value - signal[i]!),
  }))
  chart.addSeries(HistogramSeries, {}, 2).setData(columns)
}

function lightweight(host: HTMLElement, hasIndicators = false): MeasuredChart {
  const chart = createChart(host, {
    width: 1200,
    height: 600,
    layout: { background: { type: ColorType.Solid, color: '#ffffff' } },
    timeScale: { barSpacing: BAR_SPACE },
  })
  const price = chart.addSeries(CandlestickSeries)
  const volumes = chart.addSeries(HistogramSeries, { priceFormat: { type: 'volume' } }, 1)
  const bars = barsOf(dailyPacket(BARS))
  // Takes date and volume out, so that only the four prices go to the candles beside the time.
  const priceOf = ({ date, volume: _volume, ...bar }: Bar) => ({ time: seconds(date), ...bar })
  const volumeOf = ({ date, open, close, volume }: Bar) => ({
    time: seconds(date),
    value: volume,
    color: close >= open ? '#d9222a' : '#07803a',
  })
  price.setData(bars.map(priceOf))
  volumes.setData(bars.map(volumeOf))
  if (hasIndicators) addLines(chart, bars)
  const last = bars.at(-1)!
  let position = 0
  return {
    tick(value, volume) {
      // The bar keeps the time of the last one, so update replaces that bar instead of adding
      // another.
      const bar = traded(last, value, volume)
      price.update(priceOf(bar))
      volumes.update(volumeOf(bar))
    },
    scroll: (step) => {
      // The library takes an absolute distance from the right edge, in bars, so the sum of the
      // steps is kept here. A hundred steps of 1 lead to -100, among older bars, and a hundred of
      // -1 back to 0. The false turns animation off, so a step is done at once.
      position -= step
      chart.timeScale().scrollToPosition(position, false)
    },
    visible: () => {
      // The ends are bar indexes that may have fractions, hence the rounding.
      const range = chart.timeScale().getVisibleLogicalRange()!
      return Math.round(range.to - range.from)
    },
    dispose: () => chart.remove(),
  }
}

/**
 * The library counts time in seconds, the bars in milliseconds. The cast lets the number pass as
 * its time type.
 */
const seconds = (time: number) => (time / 1000) as never

function klinecharts(host: HTMLElement, hasIndicators = false): MeasuredChart {
  const chart = init(host)!
  const bars = barsOf(dailyPacket(BARS)).map(({ date, ...bar }) => ({ timestamp: date, ...bar }))
  const last = bars.at(-1)!
  // Does nothing until the library subscribes and hands over its callback; ticks go through that
  // callback.
  let update: (bar: typeof last) => void = () => {}
  chart.setSymbol({ ticker: '600000', pricePrecision: 2, volumePrecision: 0 })
  chart.setPeriod({ type: 'day', span: 1 })
  chart.setDataLoader({
    // Answers at once with all bars; false says that there are no more to fetch.
    getBars: ({ callback }) => callback(bars, false),
    subscribeBar: ({ callback }) => (update = callback),
  })
  chart.createIndicator({ name: 'VOL', calcParams: hasIndicators ? [5, 10] : [] })
  if (hasIndicators) {
    // The id is that of the price pane, so the averages lie over the candles and not in a pane of
    // their own.
    chart.createIndicator({ name: 'MA', calcParams: AVERAGES, paneId: 'candle_pane' }, true)
    chart.createIndicator('MACD')
  }
  chart.setBarSpace(BAR_SPACE)
  return {
    tick(value, volume) {
      const high = Math.max(last.high, value)
      update({ ...last, close: value, high, low: Math.min(last.low, value), volume })
    },
    // The distance is relative and in pixels: one bar is 2.
    scroll: (step) => chart.scrollByDistance(step * BAR_SPACE),
    visible: () => {
      const { from, to } = chart.getVisibleRange()
      return to - from
    },
    dispose: () => host.replaceChildren(),
  }
}

/**
 * The keys are the names that chart.ts asks for and prints. One that ends with "in view" is
 * measured by cursor instead of scroll there, so a new key must end so only if its chart has
 * nowhere to scroll.
 */
export const charts = {
  devuzud: (host: HTMLElement) => devuzud(host),
  'lightweight-charts': (host: HTMLElement) => lightweight(host),
  klinecharts: (host: HTMLElement) => klinecharts(host),
  'devuzud, ten lines': (host: HTMLElement) => devuzud(host, addIndicators),
  'lightweight-charts, ten lines': (host: HTMLElement) => lightweight(host, true),
  'klinecharts, ten lines': (host: HTMLElement) => klinecharts(host, true),
  toolbars: (host: HTMLElement) => devuzud(host, addToolbars),
  '500 in view': (host: HTMLElement) => devuzud(host, inOneView(500)),
  '5,000 in view': (host: HTMLElement) => devuzud(host, inOneView(BARS)),
  '1 day in view': tickDays(1),
  '20 days in view': tickDays(20),
  '50 drawings': (host: HTMLElement) => devuzud(host, addDrawings),
  '50 drawings, 5 overlays': (host: HTMLElement) => devuzud(host, addDrawings, addOverlays),
}
