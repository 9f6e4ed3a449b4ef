/*
 * Loads today's minutes of both channels into one FlowDay, draws it and keeps it going with
 * quotes. What `request` fetches goes to `show`, which builds the day and fills the chart; `merge`
 * pushes quotes into that same day. Both share `shown`, from which a later load carries on what
 * the quotes brought beyond the end of its history.
 */
import { computed, ref } from 'vue'
import { log } from '@/app_shell/utils/log'
import { failureText } from '@/app_shell/utils/failureText'
import { BuildMinuteCoordinate, type FlowLine } from '@/chart_engine'
import { useChartFeed } from '@/components/quotes/charts/frame/useChartFeed'
import type { EngineChart } from '@/components/quotes/charts/frame/useEngineChart'
import { useSeriesSubject } from '@/components/quotes/charts/series/useSeriesSubject'
import { sectionsOf } from '@/components/quotes/detail/security'
import { useNewMarketDay } from '@/components/quotes/shared/useNewMarketDay'
import type { SnapshotRecord } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { timeOf } from '@/dictionaries/time/periods'
import type { TradeSection } from '@/dictionaries/time/sessions'
import { presentDay } from '@/market_data/caches/presentDay'
import { getTrendData } from '@/market_data/history/fetches'
import { type ChannelValue, FlowDay } from './flowDay'
import { chartedNet, flowOf, type FlowRecord } from './flows'
import type { ConnectFundParams, Measure } from './funds'

/** YYYYMMDDHHMM, `business_amount` and `business_balance`. */
type Minute = readonly unknown[]

async function minutesOf(symbol: string): Promise<Minute[]> {
  try {
    const fields = 'business_amount,business_balance'
    const { trendData } = await getTrendData({ symbol, fields })
    // A symbol that the answer leaves out is a channel without minutes, not a failure.
    return (trendData.data.trend[symbol] ?? []) as Minute[]
  } catch (error) {
    log(`沪深港通获取${symbol}历史数据报错 原因：${failureText(error)}`, 'error')
    // If the error ended here, a failed channel would pass for one without minutes.
    throw error
  }
}

/** Gives a chart today's minutes of both channels, and behind them their quotes. */
export function useFlowFeed(
  props: { readonly params: ConnectFundParams; readonly measure: Measure },
  shownLines: () => readonly FlowLine[],
  chart: EngineChart<'沪深港通分时图'>,
) {
  const securities = computed(() =>
    props.params.channels.map((channel) => channel[props.measure.stockCodeKeyName]),
  )
  const first = () => securities.value[0]!
  // The position of a key is the number of its channel in the FlowDay, so `request`, `show` and
  // `merge` must all keep to this order.
  const keys = () => securities.value.map(keyOf)
  /** YYYYMMDD; empty while the day has no point. */
  const date = ref('')
  // This is not reactive: after a change the chart has to be told, by `display` or by
  // UpdateLastData.
  let shown:
    | {
        day: FlowDay
        sections: readonly TradeSection[]
        tradingDate: number
        /** HHMM of the quote before which minutes are missing. */
        gapEnd?: number
      }
    | undefined

  // One value or none, as a list that callers can flatten or loop over. It is empty for a record
  // without figures, for a security of neither channel (-1 from indexOf) and for a time that is
  // NaN, which `time < 0` would let through.
  function valueOf(channel: number, time: number, record: FlowRecord): ChannelValue[] {
    const value = chartedNet(flowOf(props.params, props.measure, record))
    return value === undefined || channel < 0 || !(time >= 0) ? [] : [{ channel, time, value }]
  }

  const display = chart.fillWith(
    () => shown,
    (engine, { day, sections }) => {
      // The first channel lends its key and name to the packet, though the points hold both
      // channels.
      const packet = {
        symbol: keyOf(first()),
        stockCodeKey: first(),
        name: first().prod_name,
        yclose: 0,
        chartOptions: shownLines(),
        data: day.points,
      }
      engine.SetData(packet, sections, BuildMinuteCoordinate(sections))
    },
  )

  function merge(quotes: SnapshotRecord[]) {
    if (!shown) return
    for (const quote of quotes) {
      const channel = keys().indexOf(quote.prod_code_all as string)
      const time = timeOf(Number(quote.data_timestamp))
      for (const value of valueOf(channel, time, quote)) {
        shown.day.push(value)
        // A day that was opened before its first minute has no history to name it.
        date.value ||= String(quote.market_date ?? '')
      }
    }
    // Once for the whole batch, after its last quote is in the day.
    chart.engine?.UpdateLastData(shown.day.points)
  }

  const { state, restart } = useChartFeed<[readonly TradeSection[], Minute[][]]>({
    props: useSeriesSubject({}, () => [], ''),
    codes: keys,
    ofToday: true,
    // One channel alone would pass for the total: both come, or the load has failed.
    request: () => Promise.all([sectionsOf(first()), Promise.all(keys().map(minutesOf))]),
    show([sections, channels], quote) {
      // The remainder keeps the last four digits of a stamp, so one that ends in 0931 gives 931.
      const history = channels.flatMap((minutes, channel) =>
        minutes.flatMap(([stamp, business_amount, business_balance]) =>
          valueOf(channel, Number(stamp) % 10_000, { business_amount, business_balance }),
        ),
      )
      date.value = String(channels[0]?.[0]?.[0] ?? '').slice(0, 8)
      const [day, tradingDate] = [new FlowDay(sections, history), presentDay(first())]
      // A day of another trading date is not continued, or its points would run on into the new
      // one.
      const before = shown?.tradingDate === tradingDate ? shown : undefined
      let gapEnd = before?.gapEnd
      // Asked before `continue` adds the older points, so that the answer is about the fetched
      // history alone. A gap from an earlier load stays open until a history reaches it.
      if (gapEnd !== undefined && !day.isBehind(gapEnd)) gapEnd = undefined
      if (before) day.continue(before.day)
      // A quote without a market date counts as one of the trading date. One without a timestamp,
      // or of an earlier date, says nothing about missing minutes.
      const isOfToday = quote.data_timestamp && (quote.market_date || tradingDate) >= tradingDate
      const time = timeOf(quote.data_timestamp ?? 0)
      if (!isOfToday) day.open()
      else if (day.isBehind(time)) gapEnd = time
      // `display` reads `shown`, so this has to be set first.
      shown = { day, sections, tradingDate, gapEnd }
      display()
      return gapEnd === undefined ? undefined : 'behind'
    },
    merge,
    clear() {
      // With nothing to continue, the next load starts from its history alone.
      shown = undefined
      date.value = ''
      chart.blank()
    },
  })
  useNewMarketDay(props.params.resetMarket, `${props.params.title}走势`, restart)

  return { state, date }
}
