import { computed, shallowRef } from 'vue'
import { useChartStore } from '@/app_shell/store/chart'
import { logFailure } from '@/app_shell/utils/logFailure'
import type { ExrightsEntry, KLineDataPacket } from '@/chart_engine'
import type { SnapshotRecord } from '@/contract/security'
import { isNewestInView } from '@/chart_engine/viewport'
import { Feature } from '@/dictionaries/features'
import { sharesPerLot } from '@/dictionaries/market/comparison'
import { IsFund } from '@/dictionaries/market/recordTests'
import { isPrice } from '@/dictionaries/market/values'
import { keepTrying } from '@/components/common/load/keepTrying'
import type { KlineBar } from '@/dictionaries/series/bars'
import { categoryOf, priceDecimals } from '../../detail/security'
import type { EngineChart } from '../frame/useEngineChart'
import { enginePeriodOf, Period } from '../hub/periods'
import type { RangeLoad } from '../range/rangeFetch'
import { useChartRange } from '../range/useChartRange'
import {
  askAllOlderBars,
  askExrights,
  askHistory,
  askLedHistory,
  askOlderBars,
  liveBarsOf,
  needsExrights,
  reachBack,
  type BarHistory,
  type BarSubject,
} from './barHistory'
import { compareNewestDay, stampOf } from './bars'
import type { LiveBars } from './liveBars'
import { ownPrices, priceSourceOf, quotedKey } from './priceSource'
import type { BarsProps } from './props'

/** The wait for a fund's estimate, in ms: not every fund has one, nor every user the right to it. */
const ESTIMATE_PATIENCE = 2_000

/** So many bars more are shown to a user who goes back. */
const OLDER_PAGE = 1_000

/** The bars of a security: loaded, grown by its quotes, and more of them as the user goes back in time. */
export function useKlineBars(
  props: Readonly<BarsProps>,
  chart: EngineChart<'历史K线图'>,
  { onLoad }: { onLoad: (bars: readonly KlineBar[]) => boolean },
) {
  const choices = useChartStore()
  let bars: KlineBar[] = []
  /** Older bars that nobody has gone back to: the indicators begin there. */
  let lead: KlineBar[] = []
  /** There are no older bars than those. */
  let isWhole = false
  let live: LiveBars | undefined
  let exrights: ExrightsEntry[] = []
  let look: Partial<KLineDataPacket> = {}

  const oldestStamp = shallowRef<number>()
  const noteOldest = () => (oldestStamp.value = bars[0] && stampOf(bars[0]))
  /** All that the chart holds. */
  const held = () => [...lead, ...bars]

  /** Which prices are shown: only the page of a security has a choice. */
  const source = computed(() =>
    priceSourceOf(
      props.stockCodeKey,
      props.featureType === Feature.QuotePage ? choices : undefined,
      props.businessKlineType,
    ),
  )

  const subject = (): BarSubject => ({
    security: props.stockCodeKey,
    source: source.value,
    period: props.periodTypeKline,
    right: props.right,
  })
  const inputs = () => [props.periodTypeKline, props.right, source.value.businessType]

  function request(asked: BarSubject, load?: RangeLoad, first?: SnapshotRecord) {
    // Years that the user went back to stay, and a new day may join them.
    const { klineRequestCount: least } = props
    if (load || !IsFund(asked.security))
      return askHistory(asked, load ?? { count: least && Math.max(least, bars.length + 1) })
    // Net values end with the market's date, which only a quote tells.
    return first && askHistory(asked, { date: first.market_date, start_date: bars[0]?.date })
  }

  /** The first bar on screen, where the user has gone back. */
  function place(): KlineBar | undefined {
    const shown = chart.engine?.REDarorContainer
    if (!shown || !bars.length || isNewestInView(shown.viewport, shown.mainLength)) return
    return held()[shown.viewport.offset]
  }

  async function markExrights(key: string) {
    try {
      const events = await askExrights(subject())
      if (key !== source.value.key || !events.length) return
      exrights = events
      chart.engine?.SetExrightsInfo(undefined, events)
    } catch (error) {
      logFailure(`The ex-rights of ${key} are not marked`, error, 'warn')
    }
  }

  function show(history: BarHistory, first: SnapshotRecord) {
    const { stockCodeKey: security, periodTypeKline: period } = props
    const decimals = props.incomePrecision ?? priceDecimals(security, first)
    live = liveBarsOf(subject(), history, { decimals, first, former: live })
    ;({ bars, exrights, lead = [] } = history)
    isWhole = false
    // Indices of futures are settled too, but their quotes count from the close.
    if (period === Period.Day && history.isCurrent && isPrice(first.prev_settlement))
      compareNewestDay(held(), security, first)
    noteOldest()
    look = {
      px_precision: decimals,
      pointerToShares:
        props.handOf?.(first.shares_per_hand) ?? sharesPerLot(categoryOf(security), first),
      // A range without bars tells nothing of the security's volume.
      showVolFrame: !bars.length && range.load() ? props.indexManager?.showVolFrame : onLoad(bars),
    }
    display()
    if (props.featureType === Feature.QuotePage && !needsExrights(subject()))
      void markExrights(source.value.key)
    return live.reach
  }

  const packet = (part: readonly KlineBar[]): KLineDataPacket => ({
    ...look,
    bars: part,
    isFundSevenProfit: part.at(-1)?.isYield,
    symbol: source.value.key,
    name: props.stockCodeKey.prod_name,
    stockCodeKey: props.stockCodeKey,
    symbolTypeCode: props.stockCodeKey.hq_type_code,
    count: part.length,
    exrightsList: exrights,
    bondHistoryBusinessType: source.value.businessType,
  })

  /** Quotes that end a bar and open the next one change both. */
  function merge(quotes: SnapshotRecord[]) {
    const length = bars.length
    const own = quotes.map((quote) => ownPrices(quote, props.stockCodeKey, source.value))
    const first = live?.merge(own)
    if (first === undefined) return
    // On a first trading day there is no volume before the first trade.
    const { vol, amount } = bars.at(-1)!
    const gainsVolume = !look.showVolFrame && (vol > 0 || amount > 0)
    if (gainsVolume) look.showVolFrame = onLoad(bars)
    if (!props.isShown) return
    if (length === 0 || gainsVolume) return display()
    if (first < length) chart.engine?.UpdateLastData(packet(bars.slice(first, length)), true)
    if (length < bars.length) chart.engine?.UpdateLastData(packet(bars.slice(length)), false)
  }

  /** Shows a page more, or loads all bars for sums over them. Asks for the older ones as often as it takes. */
  async function loadOlder({ isHidden = false } = {}) {
    const signal = chart.filling
    const [oldest] = held()
    if (!oldest) return
    const { key } = source.value
    const ask = isHidden ? askAllOlderBars : askOlderBars
    const older = await keepTrying(
      async () => (isWhole ? [] : ask(subject(), oldest)),
      signal,
      (error) => logFailure(`Older bars of ${key} are asked for again`, error, 'warn'),
    )
    if (!older) return
    isWhole ||= isHidden || !older.length
    lead.unshift(...older)
    if (!isHidden) bars.unshift(...lead.splice(-OLDER_PAGE))
    noteOldest()
    const hasGotAllData = isWhole && !lead.length
    chart.engine?.AppendData({ ...packet(older), lead: lead.length, hasGotAllData })
  }

  function clear() {
    bars = lead = []
    live = undefined
    noteOldest()
    chart.blank()
  }

  const { state, range, restart } = useChartRange<BarHistory>(chart, {
    props,
    kind: props.description.kind,
    period: () => props.periodTypeKline,
    rows: () => bars,
    codes: () => quotedKey(props.stockCodeKey, source.value),
    inputs,
    keepsWhenHidden: true,
    reloadsAtClose: true,
    patience: props.description.kind === 'FUND' ? ESTIMATE_PATIENCE : undefined,
    request(load, first) {
      const newest = request(subject(), load, first)
      const history = newest && reachBack(newest, subject(), place())
      return history && load ? askLedHistory(history, subject(), load) : history
    },
    show,
    merge,
    clear,
  })
  const display = chart.fillWith(
    () => live,
    (engine) => {
      engine.ChangePeriod(enginePeriodOf(props.periodTypeKline))
      engine.ChangeRight(props.right)
      engine.SetData({ ...packet(held()), lead: lead.length })
    },
    () => props.isShown,
  )

  return {
    state,
    restart,
    loadOlder,
    subject,
    request,
    range,
    rows: () => bars,
    /** Brings a price of today to the adjustment of the bars. */
    get adjust() {
      return live?.adjust
    },
    oldest: () => oldestStamp.value,
  }
}
