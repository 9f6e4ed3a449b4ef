/*
 * Builds the props that each kind of chart gets beyond the common ones. `inputsOf` calls the
 * builder of a kind anew each time, so the result holds the present props, settings and periods.
 * `kline` is the base for rates and funds, and `foreignTicks` for both charts of past days: they
 * spread it first and then override what differs. The zoom level is kept here and goes into all
 * charts built on `kline`.
 */
import { computed, ref, type Ref } from 'vue'
import { useChartStore } from '@/app_shell/store/chart'
import type { StockCodeKey } from '@/contract/security'
import { Feature } from '@/dictionaries/features'
import { IsGlobalForeignCurrency, IsGoldForeign } from '@/dictionaries/market/recordTests'
import type { SplitChartProps } from '../frame/useSplitChart'
import {
  QuoteForeignHistoryTickChart,
  QuoteGlobalForeignHistoryTickChart,
} from '../fx/history/sources'
import type {
  ForeignTickChartProps,
  GlobalTickChartProps,
  HistoryTickChartProps,
} from '../fx/props'
import type { KLineInfoBoard } from '../info_board/board'
import { IndexManager } from '../indicators/indexManager'
import type { TrendChartProps } from '../intraday/props'
import { candleChart, QuoteFundChart, QuoteInterbankRateChart } from '../kline/descriptions'
import type { KlineChartProps } from '../kline/props'
import { hasOwnPeriod } from './periods'
import { useChartSettings } from './settings'
import type { ChartHubProps, ChartKind, ChartProps } from './types'

/**
 * Security and periods come as refs, so that a builder reads their value when it is called and not
 * when the composable is set up.
 */
interface HubState {
  security: Readonly<Ref<StockCodeKey>>
  trendPeriod: Readonly<Ref<number>>
  klinePeriod: Readonly<Ref<number>>
  board: KLineInfoBoard
  indexManager: IndexManager
}

/** Bars are this wide at first. */
const FIRST_ZOOM_LEVEL = 11

/**
 * A builder does not compile while a required prop of its chart is missing. The three props left
 * out here must be added by whoever mounts the chart.
 */
type Own<Props extends ChartProps> = Omit<Props, 'isActive' | 'isShown' | 'featureType'>

/** What the charts get besides what they all have in common. */
export function useChartInputs(
  props: Readonly<Required<Pick<ChartHubProps, 'currentType' | 'featureType'>> & ChartHubProps>,
  { security, trendPeriod, klinePeriod, board, indexManager }: HubState,
) {
  const store = useChartStore()
  const settings = useChartSettings(() => ({
    security: security.value,
    period: props.currentType,
    isIntegrated: props.featureType !== Feature.QuotePage,
  }))
  // One level for candles, funds and rates: a zoom in one of them holds when another is shown.
  const zoomIndex = ref(FIRST_ZOOM_LEVEL)

  /** Bars of international currencies are drawn for a time zone. */
  const klineSecurity = computed(() => {
    // The zone goes into a copy, so the shared security keeps its own `finance_mic`. Being
    // computed, the copy stays the same object until one of its sources changes, and does not look
    // like a new security at each render. Without a matching zone the security itself is handed
    // on.
    const { globalForeignKlineTimezoneOptions: zones, globalForeignKlineTimezone: chosen } = store
    const zone = zones.find(({ value }) => value === chosen)
    const hasZone =
      props.featureType === Feature.QuotePage && IsGlobalForeignCurrency(security.value)
    return hasZone && zone ? { ...security.value, finance_mic: zone.id } : security.value
  })

  const bondDeals = () => ({ stockCodeKey: security.value, chartComponents: true })
  /** Bonds take no part in the period that the integrated screens share. */
  const bondBars = () => ({
    stockCodeKey: security.value,
    KLineInfoBoard: board,
    periodTypeKline: hasOwnPeriod(props.featureType) ? klinePeriod.value : undefined,
  })

  // Takes `trendPeriod` rather than `currentType`, which may be a period of bars while this chart
  // is hidden.
  const trend = (): Own<TrendChartProps> => ({
    stockCodeKey: security.value,
    currentType: trendPeriod.value,
    trendDayCount: props.trendDayCount ?? 1,
    subIndexType: props.trendSubIndexType ?? '',
    flipCoordinates: settings.flipTrend(),
    isDrawAverageLineTrend: settings.isDrawAverageLine(),
    splitType: settings.splitTypeTrend(),
    businessTrendType: props.businessTrendType,
    isPlayBack: props.isPlayBack,
    KLineInfoBoard: board,
  })

  // Screens that leave these props out get two windows, the prices included, and 300 bars per
  // request.
  const kline = (): Own<KlineChartProps> => ({
    description: candleChart,
    stockCodeKey: klineSecurity.value,
    periodTypeKline: klinePeriod.value,
    right: store.klineRight,
    drawType: store.drawType,
    gapAmount: store.gapAmount,
    flipCoordinates: settings.flipKline(),
    mainIndexTypeKline: settings.mainIndicator(),
    mainIndexShowKline: settings.showsMainIndicator(),
    subIndexType: props.klineSubIndexType ?? '',
    windowCount: props.windowCount ?? 2,
    zoomIndex: zoomIndex.value,
    isLockKlineCount: props.isLockKlineCount ?? false,
    klineRequestCount: props.klineRequestCount ?? 300,
    businessKlineType: props.businessKlineType,
    incomePrecision: props.incomePrecision,
    indexManager,
    isChangeSubTypeFromIndexTitle: props.isChangeSubTypeFromIndexTitle ?? false,
    KLineInfoBoard: board,
  })

  /** A line has one window, and leaves those of the candles as they are. */
  const oneWindow = {
    indexManager: new IndexManager(),
    windowCount: 1,
    subIndexType: '',
    gapAmount: 0,
  }

  // The order of the spreads matters: `oneWindow` has to come after `kline()`, or the windows and
  // the indicator of the candles would win. The description comes last for the same reason.
  const rate = (): Own<KlineChartProps> => ({
    ...kline(),
    ...oneWindow,
    description: QuoteInterbankRateChart,
  })

  // The undefined `incomePrecision` is needed, since the spread of `kline()` would otherwise bring
  // along the decimals that the screen set for its bars.
  const fund = (): Own<KlineChartProps> => ({
    ...kline(),
    ...oneWindow,
    description: QuoteFundChart,
    right: store.fundRight,
    incomePrecision: undefined,
  })

  // Shares its split with the foreign ticks, so a change in one chart shows in the other.
  const estimate = (): Own<SplitChartProps> => ({
    stockCodeKey: security.value,
    splitType: store.splitTypeForeignTick,
    KLineInfoBoard: board,
  })

  const globalTicks = (): Own<GlobalTickChartProps> => ({
    stockCodeKey: security.value,
    splitType: settings.splitTypeGlobal(),
    globalForeignTickDataOptions: props.globalForeignTickDataOptions ?? [],
    KLineInfoBoard: board,
  })

  // Gold and currencies have separate choices of lines. A screen that gives none for the security
  // at hand gets an empty list.
  const foreignTicks = (): Own<ForeignTickChartProps> => ({
    stockCodeKey: security.value,
    splitType: store.splitTypeForeignTick,
    dataOptions:
      (IsGoldForeign(security.value)
        ? props.goldForeignTickDataOptions
        : props.foreignTickDataOptions) ?? [],
    KLineInfoBoard: board,
  })

  /** Screens without a choice of lines show those of the quote page. */
  const foreignDays = (): Own<HistoryTickChartProps> => ({
    ...foreignTicks(),
    source: QuoteForeignHistoryTickChart,
    dataOptions: props.foreignHistoryTickDataOptions ?? store.foreignHistoryTickDataOptions,
  })

  // Only the security and the board remain from `foreignTicks`; the split follows the
  // international currencies, which keep one for the quote page and one for the other screens.
  const globalDays = (): Own<HistoryTickChartProps> => ({
    ...foreignTicks(),
    source: QuoteGlobalForeignHistoryTickChart,
    splitType: settings.splitTypeGlobal(),
    dataOptions:
      props.globalForeignHistoryTickDataOptions ?? store.globalForeignHistoryTickDataOptions,
  })

  // Being `Partial`, this table compiles without an entry for a new kind, and `inputsOf` would
  // then give undefined.
  const inputs: Partial<Record<ChartKind, () => object>> = {
    TREND: trend,
    KLINE: kline,
    FUND: fund,
    FUNDTREND: estimate,
    INTERBANKRATE: rate,
    FOREIGNHISTORYTICK: foreignDays,
    GOLBALFOREIGNHISTORYTICK: globalDays,
    FOREIGNTICK: foreignTicks,
    GOLBALFOREIGNTICK: globalTicks,
    BONDTICKCHART: bondDeals,
    DBONDTICK: bondDeals,
    BONDKLINECHART: bondBars,
    DBONDKLINE: bondBars,
  }
  return {
    inputsOf: (kind: ChartKind) => inputs[kind]?.(),
    changeZoomIndex: (level: number) => (zoomIndex.value = level),
  }
}
