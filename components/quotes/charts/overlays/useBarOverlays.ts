/*
 * Lays the bars of other securities over a chart of bars and keeps them up to date. useOverlays
 * keeps the list and starts followBars once for each security, whose closure holds the bars, their
 * live merger and the signal for paging. The feed loads a history through the chart's own request
 * and hands it to show, which lays it and then fetches older pages until it reaches back as far as
 * the main bars. Later quotes go through merge, and new main data lay the overlay again.
 */
import { onScopeDispose, watch } from 'vue'
import { logFailure } from '@/app_shell/utils/logFailure'
import type { KLineDataPacket } from '@/chart_engine'
import { keepTrying } from '@/components/common/load/keepTrying'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import { Feature } from '@/dictionaries/features'
import { sharesPerLot } from '@/dictionaries/market/comparison'
import type { KlineBar } from '@/dictionaries/series/bars'
import { categoryOf, priceDecimals } from '../../detail/security'
import { useChartFeed } from '../frame/useChartFeed'
import type { EngineChart } from '../frame/useEngineChart'
import type { ChartProps } from '../hub/types'
import { askOlderBars, liveBarsOf, type BarHistory, type BarSubject } from '../kline/barHistory'
import { stampOf } from '../kline/bars'
import type { LiveBars } from '../kline/liveBars'
import { ownPrices, priceSourceOf, quotedKey } from '../kline/priceSource'
import type { KlineChartProps } from '../kline/props'
import type { RangeLoad } from '../range/rangeFetch'
import type { ChartRange } from '../range/useChartRange'
import { useOverlays, type OverlayFeed } from './useOverlays'

/** What overlays need of the bars that they lie over. */
export interface MainBars {
  /** The key, period and adjustment of what is shown. */
  subject: () => BarSubject
  /** The chart's own request, for another security. */
  request: (
    subject: BarSubject,
    load?: RangeLoad,
    first?: SnapshotRecord,
  ) => Promise<BarHistory> | undefined
  range: ChartRange
  /** YYYYMMDDHHMM of the oldest bar; nothing while there is none. */
  oldest: () => number | undefined
}

function followBars(
  security: StockCodeKey,
  props: Readonly<ChartProps>,
  chart: EngineChart<'历史K线图'>,
  main: MainBars,
  place: () => number,
): OverlayFeed {
  const source = priceSourceOf(security, undefined)
  // Period and adjustment follow the main chart; security and price source are the overlay's own.
  const subject = (): BarSubject => ({ ...main.subject(), security, source })
  let bars: KlineBar[] = []
  let live: LiveBars | undefined
  let look: Pick<KLineDataPacket, 'px_precision' | 'pointerToShares'> = {}
  /** Lasts as long as the history does; nothing while a page is on its way, or when there are no more. */
  let paging: AbortSignal | undefined

  const packet = (part: readonly KlineBar[]): KLineDataPacket => ({
    ...look,
    bars: part,
    symbol: source.key,
    name: security.prod_name,
    count: part.length,
  })

  const takeOff = () => chart.engine?.DeleteOverlaySymbol(source.key)
  // Taking off first lets this run repeatedly without laying a curve twice. The place is read
  // anew, since removals from the list shift it. Before a history is there, nothing is laid.
  function lay() {
    takeOff()
    if (live) chart.engine?.OverlaySymbol(source.key, { Place: place() }, packet(bars))
  }

  /** Goes back as far as the main bars do. */
  async function catchUp() {
    const [signal, oldest] = [paging, bars[0]]
    // With main bars back to 202301030000 and own bars from 202306010000 a page is asked for.
    // While the main chart has no bars, Infinity ends it here.
    if (!signal || !oldest || stampOf(oldest) <= (main.oldest() ?? Infinity)) return
    // Blocks a second run while this page is on its way. It stays empty when no older bars come,
    // so the asking ends until the next history.
    paging = undefined
    const older = await keepTrying(
      () => askOlderBars(subject(), oldest),
      signal,
      (error) => logFailure(`Older bars of ${source.key} are asked for again`, error, 'warn'),
    )
    if (!older?.length) return
    // Extends the array in place, because the live merger works on the same bars.
    bars.unshift(...older)
    chart.engine?.AppendOverlayData(packet(bars))
    // Must be set again before the next round, which would otherwise stop at its first check.
    paging = signal
    await catchUp()
  }
  watch(main.oldest, catchUp)

  function merge(quotes: SnapshotRecord[]) {
    const { length } = bars
    const own = main.range.admitted(quotes).map((quote) => ownPrices(quote, security, source))
    const first = live?.merge(own)
    // The quotes are merged even while the chart is hidden; only the drawing is left out.
    if (first === undefined || !props.isShown) return
    // The flag tells a changed bar from a new one: with 100 bars before, 101 after and a first
    // change at 99, bar 99 goes out with true and bar 100 with false.
    for (let i = first; i < bars.length; i++)
      chart.engine?.UpdateOverlayLastData(packet([bars[i]!]), i < length)
  }

  const { state } = useChartFeed<BarHistory>({
    props,
    codes: () => quotedKey(security, source),
    inputs: () => [subject().period, subject().right, main.range.input()],
    reloadsAtClose: true,
    request: (first) => main.request(subject(), main.range.load(), first),
    show(history, first, signal) {
      ;({ bars } = history)
      const decimals = priceDecimals(security, first)
      look = {
        px_precision: decimals,
        pointerToShares: sharesPerLot(categoryOf(security), first),
      }
      // Takes the former merger along, so it must be read before it is replaced. lay() then needs
      // both this and the look set above.
      live = liveBarsOf(subject(), history, { decimals, first, former: live })
      paging = signal
      lay()
      void catchUp()
      return live.reach
    },
    merge,
    clear() {
      // Without them, late quotes change nothing, main data lay nothing and no further page is
      // asked for.
      live = paging = undefined
      takeOff()
    },
  })
  onScopeDispose(takeOff)
  return { state, onMainData: lay }
}

/** Other securities over a chart of bars, on the page of a security. */
export const useBarOverlays = (
  props: Readonly<ChartProps & Pick<KlineChartProps, 'description'>>,
  chart: EngineChart<'历史K线图'>,
  main: MainBars,
) =>
  useOverlays(chart, {
    ...props.description.overlays,
    symbol: () => main.subject().source.key,
    isOn: () => props.featureType === Feature.QuotePage,
    mainDataEvent: 'RECV_HISTROY_DATA',
    follow: ({ stockCodeKey }, place) => followBars(stockCodeKey, props, chart, main, place),
  })
