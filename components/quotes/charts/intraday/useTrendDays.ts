import { computed, ref, type Ref } from 'vue'
import { logFailure } from '@/app_shell/utils/logFailure'
import { zuf } from '@/app_shell/zuf'
import { BuildMinuteCoordinate, type MinuteDayPacket } from '@/chart_engine'
import { keepTrying } from '@/components/common/load/keepTrying'
import type { SnapshotRecord } from '@/contract/security'
import type { HistoryTable } from '@/contract/services/market'
import { Feature } from '@/dictionaries/features'
import { marketCodeOf } from '@/dictionaries/identity/category'
import { keyOf } from '@/dictionaries/identity/securities'
import { sharesPerLot } from '@/dictionaries/market/comparison'
import {
  IsForeignForward,
  IsFund,
  IsGoldForeignForward,
  isKechuangOrChuangye,
} from '@/dictionaries/market/recordTests'
import { isFigure } from '@/dictionaries/market/values'
import type { TradeSection } from '@/dictionaries/time/sessions'
import { presentDay } from '@/market_data/caches/presentDay'
import { getTrendData } from '@/market_data/history/fetches'
import { basePrice, categoryOf, priceDecimals } from '../../detail/security'
import type { EngineChart } from '../frame/useEngineChart'
import { useChartFeed } from '../frame/useChartFeed'
import { Period } from '../hub/periods'
import { quotedAs } from '../kline/priceSource'
import { loadPastDays, type PastDay, type PastDays } from './dayList'
import { beginningOf, readMinutes, type DayEntry } from './entries'
import { LiveMinutes, LiveTicks, type OpenedDay, ReplayedTicks } from './liveDay'
import { ownPrices } from './prices'
import type { DayProps } from './props'
import { loadTicks, readTicks, volumeUnit } from './ticks'
import { tradeStatusOf } from './tradeStatus'
import { useReplayFeed } from './useReplayFeed'

/** Trading at the closing price, after the close. */
const AFTER_HOURS = 'POSMT'
const AFTER_HOURS_OPENING = 1505

/** A day without any point is loaded so often once more before quotes alone begin it: its server may still compute it. */
const FRUITLESS_LOADS = 1

interface History {
  table: HistoryTable
  /** Older trades did not come. */
  isPartial?: boolean
  sections: readonly TradeSection[]
  past?: PastDays
}

/** The view of a chart of trades: how many are shown, and from which one on. */
export interface TickZoom {
  XPointCount: number
  DataOffset: number
}
export const ALL_TICKS: TickZoom = { XPointCount: 0, DataOffset: 0 }

const priceIn = (price: unknown) => (isFigure(price) ? price : undefined)

/** The trading day of a security, or several, by the minute or trade by trade. */
export function useTrendDays(
  props: DayProps,
  chart: EngineChart<'分钟走势图'>,
  { onStatus }: { onStatus?: (status: string | undefined) => void } = {},
) {
  const isTick = computed(() => props.currentType === Period.Ticks)
  const dayCount = computed(() =>
    props.currentType === Period.Days ? (props.trendDayCount ?? 1) : 1,
  )
  const quoted = computed(() => quotedAs(props.stockCodeKey))
  const key = computed(() => keyOf(quoted.value))
  const businessType = computed(() => {
    const { stockCodeKey: security } = props
    const isForward = IsForeignForward(security) || IsGoldForeignForward(security)
    return isForward ? 1 : props.businessTrendType
  })

  /** The newest day first. */
  let days: MinuteDayPacket[] = []
  /** YYYYMMDDHHMM of the first minute that is shown. */
  const oldest = ref<number>()
  let opened: OpenedDay = { entries: [] }
  let sections: readonly TradeSection[] = []
  let live: LiveMinutes | LiveTicks | undefined
  /** The trading day that is shown. Loaded once more, it keeps what quotes have told of it. */
  let shownDate: number | undefined
  let fruitlessLoads = 0
  let zoom = ALL_TICKS
  chart.listen({ ON_TICK_ZOOM: (shown: TickZoom) => (zoom = shown) })
  let status: string | undefined
  /** The day has limit prices. */
  const hasLimits = ref(false)

  /** Past days are named by the date of the present one, which only a quote tells. */
  function request(quote?: SnapshotRecord): Promise<History> | undefined {
    if (dayCount.value > 1 && !quote) return undefined
    return load(quote)
  }

  async function load(quote?: SnapshotRecord): Promise<History> {
    const { stockCodeKey: security } = props
    const own = key.value
    const count = dayCount.value - 1
    const [today, periods, past] = await Promise.all([
      isTick.value
        ? loadTicks({ key: own, security, businessType: businessType.value })
        : getTrendData({ symbol: own }).then(({ trendData }) => ({ table: trendData.data.trend })),
      zuf.api.fin.cache.getTradeSectionGroup(security.prod_code, marketCodeOf(quoted.value)),
      count > 0 ? loadPastDays(own, security, { count, before: dateOf(quote!) }) : undefined,
    ])
    return { ...today, sections: periods, past }
  }

  /** A replay goes where it is led. */
  const dateOf = ({ market_date = 0 }: SnapshotRecord) =>
    props.isPlayBack ? market_date : presentDay(quoted.value) || market_date

  /** The newest and the growth boards show their after-hours trading while it goes on. */
  const showsAfterHours = () =>
    !isKechuangOrChuangye(props.stockCodeKey) ||
    (status === AFTER_HOURS && props.featureType === Feature.QuotePage)
  const withoutRest = (minutes: DayEntry[]) =>
    showsAfterHours() ? minutes : minutes.filter(({ time }) => Number(time) < AFTER_HOURS_OPENING)

  /** The points of a history, and what lets them grow. */
  function readDay(table: HistoryTable, quote: SnapshotRecord, date: number, YClose?: number) {
    const { stockCodeKey: security } = props
    const unit = volumeUnit(security, quote)
    if (isTick.value) {
      const day = new (props.isPlayBack ? ReplayedTicks : LiveTicks)(security, sections, unit)
      const multiplier = Number(quote.future_shares_per_hand) || 100
      return { day, history: readTicks(table, key.value, { security, YClose, multiplier, unit }) }
    }
    const day = new LiveMinutes(security, sections, unit)
    const minutes = withoutRest(readMinutes(table, key.value, security, YClose))
    return { day, history: day.fromOpening(minutes, date) }
  }

  function show(
    { table, isPartial, sections: all, past }: History,
    quote: SnapshotRecord,
    signal: AbortSignal,
  ) {
    status = tradeStatusOf(props.stockCodeKey, quote)
    const [date, before] = [dateOf(quote), sections]
    sections = showsAfterHours()
      ? all
      : all.filter(({ open_time }) => open_time !== AFTER_HOURS_OPENING)
    const YClose = basePrice(categoryOf(props.stockCodeKey), quote) || undefined
    const { day, history } = readDay(table, quote, date, YClose)
    const isContinued = shownDate === date && sections.length === before.length
    const isOfToday = (quote.market_date || date) >= date
    opened = day.open(history, isOfToday ? quote : undefined, isContinued ? opened : undefined)
    const { entries, gapEnd } = opened
    if (isPartial) day.count(entries, quote)
    live = day
    shownDate = date
    fruitlessLoads = gapEnd && !entries.length ? fruitlessLoads + 1 : 0
    days = [
      packet(quote, { date, minute: entries, yclose: YClose }),
      ...(past?.days ?? []).map((day) => pastPacket(quote, day)),
    ]
    if (isOfToday) follow(quote)
    display()
    for (const missing of past?.missing ?? []) void addLateDay(missing, quote, signal)
    return gapEnd && 'behind'
  }

  /** A day that failed takes its place among the others when it comes. */
  async function addLateDay(
    ask: () => Promise<PastDay>,
    quote: SnapshotRecord,
    signal: AbortSignal,
  ) {
    const day = await keepTrying(ask, signal, (error) =>
      logFailure(`A past day of ${key.value} is asked for again`, error, 'warn'),
    )
    if (!day) return
    days = [...days, pastPacket(quote, day)].sort((a, b) => Number(b.date) - Number(a.date))
    display()
  }

  function pastPacket(quote: SnapshotRecord, day: PastDay) {
    const minutes = new LiveMinutes(props.stockCodeKey, sections)
    const minute = minutes.fromOpening(withoutRest(day.minute), day.date)
    return packet(quote, { ...day, minute })
  }

  const packet = (
    quote: SnapshotRecord,
    day: Pick<MinuteDayPacket, 'date' | 'minute' | 'yclose' | 'high' | 'low'>,
  ): MinuteDayPacket => ({
    symbol: key.value,
    name: props.stockCodeKey.prod_name,
    symbolTypeCode: props.stockCodeKey.hq_type_code,
    stockCodeKey: props.stockCodeKey,
    isTick: isTick.value,
    isFundTrend: IsFund(props.stockCodeKey),
    isAbleMinus: true,
    px_precision: priceDecimals(props.stockCodeKey, quote),
    pointerToShares: sharesPerLot(categoryOf(props.stockCodeKey), quote),
    hasAvgPriceLine: day.minute?.some(({ avprice }) => avprice) ?? false,
    ...day,
  })

  /** What a quote tells of the whole day. */
  function follow({ high_px, low_px, up_px, down_px }: SnapshotRecord) {
    Object.assign(days[0]!, {
      high: priceIn(high_px),
      low: priceIn(low_px),
      limitpriceMax: priceIn(up_px),
      limitpriceMin: priceIn(down_px),
    })
    hasLimits.value = Boolean(priceIn(up_px))
  }

  function display() {
    oldest.value = isTick.value ? undefined : beginningOf(days.at(-1)!)
    fill()
  }

  function merge(quotes: SnapshotRecord[]) {
    const before = status
    status = tradeStatusOf(props.stockCodeKey, quotes.at(-1)!)
    if (before !== status) {
      onStatus?.(status)
      // The chart gets another axis, and volumes that were counted apart.
      if ([before, status].includes(AFTER_HOURS)) return feed.restart()
    }
    const own = quotes.map((quote) => ownPrices(quote, props.stockCodeKey))
    const isAwaited = fruitlessLoads > 0 && fruitlessLoads <= FRUITLESS_LOADS
    const change = isAwaited ? undefined : live?.merge(opened.entries, own)
    if (!change) return
    follow(own.at(-1)!)
    // A day that was opened empty learns from its first trades whether it has an average.
    days[0]!.hasAvgPriceLine ||= Boolean(opened.entries.at(-1)?.avprice)
    if (isTick.value) Object.assign(days[0]!, zoom)
    chart.engine?.UpdateLastData(days, change === 'changed')
  }

  function clear() {
    live = undefined
    shownDate = undefined
    fruitlessLoads = 0
    oldest.value = undefined
    zoom = ALL_TICKS
    chart.blank()
  }

  const feed = props.isPlayBack
    ? useReplayFeed({
        security: () => props.stockCodeKey,
        open: (sections, first) =>
          show({ table: { fields: [] }, sections }, first, AbortSignal.abort()),
        merge,
        clear,
      })
    : useChartFeed<History>({
        props,
        codes: () => key.value,
        inputs: () => [isTick.value, dayCount.value, businessType.value],
        reloadsAtClose: true,
        ofToday: true,
        request,
        show,
        merge,
        clear,
      })
  const fill = chart.fillWith(
    () => live,
    (engine) => {
      engine.ChangeDayCount(days.length)
      Object.assign(days[0]!, zoom)
      // A day of trades that is over keeps no room for more.
      onStatus?.(status)
      engine.SetData(days, sections, BuildMinuteCoordinate(sections))
      if (!isTick.value && props.subIndexType) engine.ChangeIndex(undefined, props.subIndexType)
    },
    () => props.isShown,
  )

  return {
    state: feed.state,
    isTick,
    dayCount,
    oldest: oldest as Readonly<Ref<number | undefined>>,
    hasLimits,
    packets: () => days,
    hasLead: () => opened.entries.some(({ lead }) => lead),
    /** Shows the trades as they first were. */
    resetZoom() {
      zoom = ALL_TICKS
      feed.restart()
    },
    hasAverage: () => days[0]?.hasAvgPriceLine === true,
  }
}
