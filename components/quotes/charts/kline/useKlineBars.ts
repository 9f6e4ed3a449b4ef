import { computed, watch } from 'vue'
import { useChartStore } from '@/app_shell/store/chart'
import { log } from '@/app_shell/utils/commonUtils'
import { zuf } from '@/app_shell/zuf'
import type { ExrightsEntry, KLineDataPacket } from '@/chart_engine'
import type { SnapshotRecord } from '@/contract/security'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { changeSymbolSuffix } from '@/dictionaries/identity/legacySuffix'
import { sharesPerLot } from '@/dictionaries/market/comparison'
import { IsGlobalForeignCurrency } from '@/dictionaries/market/recordTests'
import { getNumberDateByTime } from '@/dictionaries/time/dates'
import type { TradeSection } from '@/dictionaries/time/sessions'
import { getKLineData } from '@/market_data/history/fetches'
import { categoryOf, priceDecimals } from '../../detail/security'
import { keepTrying } from '@/components/common/load/keepTrying'
import type { EngineChart } from '../frame/useEngineChart'
import { useChartFeed } from '../frame/useChartFeed'
import { enginePeriodOf, Period } from '../hub/periods'
import { BAR_FIELDS, barRow, compareNewestDay, readBars, stampOf, type KlineBar } from './bars'
import { LiveBars } from './liveBars'
import { ownPrices, priceSourceOf } from './priceSource'
import type { KlineChartProps } from './props'

const BACKWARD = 2

interface History {
  bars: KlineBar[]
  sections: readonly TradeSection[]
  exrights: ExrightsEntry[]
}

/** The bars of a security: loaded, grown by its quotes, and more of them as the user goes back in time. */
export function useKlineBars(
  props: KlineChartProps,
  chart: EngineChart,
  { onLoad }: { onLoad: (bars: readonly KlineBar[]) => boolean },
) {
  const choices = useChartStore()
  let bars: KlineBar[] = []
  let live: LiveBars | undefined
  let exrights: ExrightsEntry[] = []
  let look: Partial<KLineDataPacket> = {}
  /** Ends the loading of older bars. */
  let paging = new AbortController()

  /** Only the page of a security has a choice. */
  const source = computed(() =>
    priceSourceOf(
      props.stockCodeKey,
      props.featureType === 1 ? choices : undefined,
      props.businessKlineType,
    ),
  )

  const ask = (place: { date?: number; minTime?: number; count?: number }) =>
    getKLineData({
      symbol: source.value.key,
      period: props.periodTypeKline,
      mode: props.right,
      business_type: source.value.businessType,
      ...place,
    })

  async function request(): Promise<History> {
    const { stockCodeKey: security, right } = props
    const { key } = source.value
    const { cache } = zuf.api.fin
    const [reply, sections, events] = await Promise.all([
      ask({ count: props.klineRequestCount }),
      cache.getTradeSectionGroup(security.prod_code, marketCodeOf(security)),
      // Without them live prices could not be adjusted; otherwise they only mark bars, and may come later.
      right === BACKWARD ? askExrights(key) : [],
    ])
    return { bars: readBars(reply.data.candle, key, security), sections, exrights: events }
  }

  async function askExrights(key: string): Promise<ExrightsEntry[]> {
    if (IsGlobalForeignCurrency(props.stockCodeKey)) return []
    const { data } = await zuf.api.fin.quote.getExrights({ en_prod_code: key })
    return data.exrights[changeSymbolSuffix(key)] ?? []
  }

  async function markExrights(key: string) {
    try {
      const events = await askExrights(key)
      if (key !== source.value.key || !events.length) return
      exrights = events
      chart.engine?.SetExrightsInfo(undefined, events)
    } catch (error) {
      log(`The ex-rights of ${key} are not marked: ${String(error)}`, 'warn')
    }
  }

  function adjuster(decimals: number) {
    const [factor, addend] = (exrights.at(-1) ?? []).slice(7, 9).map(Number)
    if (props.right !== BACKWARD || !factor) return (price: number) => price
    return (price: number) => Number((price * factor + (addend ?? 0)).toFixed(decimals))
  }

  function show(history: History, first: SnapshotRecord) {
    const { stockCodeKey: security, periodTypeKline: period } = props
    const decimals = props.incomePrecision ?? priceDecimals(security, first)
    ;({ bars, exrights } = history)
    if (period === Period.Day) compareNewestDay(bars, security)
    const today = getNumberDateByTime(new Date())
    const { sections } = history
    live = new LiveBars({ security, period, sections, adjust: adjuster(decimals), today })
    look = {
      px_precision: decimals,
      pointerToShares: sharesPerLot(categoryOf(security), first),
      showVolFrame: onLoad(bars),
    }
    display()
    if (props.featureType === 1 && props.right !== BACKWARD) void markExrights(source.value.key)
  }

  const packet = (part: readonly KlineBar[]): KLineDataPacket => ({
    ...look,
    data: part.map(barRow),
    fields: BAR_FIELDS,
    symbol: source.value.key,
    name: props.stockCodeKey.prod_name,
    stockCodeKey: props.stockCodeKey,
    symbolTypeCode: props.stockCodeKey.hq_type_code,
    count: part.length,
    exrightsList: exrights,
  })

  /** Gives the chart all bars. */
  function display() {
    paging.abort()
    paging = new AbortController()
    const { engine } = chart
    if (!engine || !props.isShown || !live) return
    engine.ChangePeriod(enginePeriodOf(props.periodTypeKline))
    engine.ChangeRight(props.right)
    engine.SetData({ ...packet(bars), selectedIndex: props.indexManager.selectedIndex })
    chart.reveal()
  }

  /** Quotes that end a bar and open the next one change both. */
  function merge(quotes: SnapshotRecord[]) {
    const length = bars.length
    const own = quotes.map((quote) => ownPrices(quote, props.stockCodeKey, source.value))
    const first = live?.merge(bars, own)
    if (first === undefined) return
    // On a first trading day there is no volume before the first trade.
    const { volume, balance } = bars.at(-1)!
    const gainsVolume = !look.showVolFrame && (volume > 0 || balance > 0)
    if (gainsVolume) look.showVolFrame = onLoad(bars)
    if (!props.isShown) return
    if (length === 0 || gainsVolume) return display()
    if (first < length) chart.engine?.UpdateLastData(packet(bars.slice(first, length)), true)
    if (length < bars.length) chart.engine?.UpdateLastData(packet(bars.slice(length)), false)
  }

  /** Asks for the page before the oldest bar, as often as it takes. */
  async function loadOlder() {
    const { signal } = paging
    const [oldest] = bars
    if (!oldest) return
    const { date, time: minTime } = oldest
    const { key } = source.value
    const reply = await keepTrying(
      () => ask({ date, minTime }),
      signal,
      (error) => log(`Older bars of ${key} are asked for again: ${String(error)}`, 'warn'),
    )
    if (!reply) return
    const page = readBars(reply.data.candle, key, props.stockCodeKey)
    const older = page.filter((bar) => stampOf(bar) < stampOf(oldest))
    bars.unshift(...older)
    chart.engine?.AppendData({ ...packet(older), hasGotAllData: older.length === 0 })
  }

  function clear() {
    paging.abort()
    bars = []
    live = undefined
    chart.blank()
  }

  const { state } = useChartFeed<History>({
    props,
    codes: () => source.value.key,
    inputs: () => [props.periodTypeKline, props.right, source.value.businessType],
    keepsWhenHidden: true,
    reloadsAtClose: true,
    request,
    show,
    merge,
    clear,
  })
  watch(() => props.isShown, display)

  return { state, display, loadOlder }
}
