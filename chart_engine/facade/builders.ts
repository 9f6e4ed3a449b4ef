/*
 * Maps the `Type` of an option to the function that builds its chart. One table serves both run
 * time and types: `builders` is looked up by the facade, while `ChartKinds` is derived from the
 * same entries and types the calls of each kind. A `Type` without an entry yields undefined, on
 * which `REDaror.SetOption` returns false and keeps the current chart.
 */
import { CreateCorrelationChart } from '../comparison/correlationChartContainer'
import { SimilarKlineChartContainer } from '../comparison/similarKlineChartContainer'
import type { REDarorContainer } from '../container/redarorContainer'
import type { BaseFrame } from '../frame/windowFrame'
import { CreateMinuteChartContainer } from '../intraday/buildMinute'
import { KLineChartContainer } from '../kline/klineChartContainer'
import { BondHistoryChartContainer } from '../lines/bondHistoryChartContainer'
import { CustomKLineChartContainer } from '../lines/customKLineChartContainer'
import { FxOptionKlineChartContainer } from '../lines/fxOptionKlineChartContainer'
import { InterbankRateChartContainer } from '../lines/interbankRateChartContainer'
import { KlineLineChartContainer } from '../lines/klineLineChartContainer'
import { CreateSpreadAnalysisChart } from '../spread/buildSpread'
import { buildTicks } from '../ticks/buildTicks'
import { HSGTMinuteChartContainer } from '../ticks/connectFlows'
import {
  GlobalForeignHistoryTickChartContainer,
  GlobalForeignTickChartContainer,
} from '../ticks/globalForeignTicks'
import { MultiHistoryTickChartContainer, MultiTickChartContainer } from '../ticks/multiTicks'
import type { ChartOption } from '../types'
import { buildKLine } from './buildKLine'

/**
 * What the facade may count on whatever the kind. Operations that only some kinds have are not
 * part of it; they are looked up by name in the forwarding code.
 */
export type AnyContainer = REDarorContainer<BaseFrame>
/**
 * Entries of the table may return narrower containers. They fit here because only the common base
 * is promised.
 */
export type Builder = (canvas: HTMLCanvasElement, option: ChartOption) => AnyContainer

/** Interbank currencies have the name of their own charts. */
const FOREIGN = 'ForeignTickChartContainer'

/**
 * `buildTicks` returns the builder itself, so no chart exists until that function gets a canvas
 * and an option.
 */
const CreateHSGTChart = buildTicks(HSGTMinuteChartContainer)

/** The chart kinds by the `Type` of their option. A further kind is one more entry. */
const kinds = [
  ['历史K线图', buildKLine(KLineChartContainer)],
  ['外汇期权走势图', buildKLine(FxOptionKlineChartContainer)],
  ['简单走势图', buildKLine(KlineLineChartContainer)],
  ['银行间利率', buildKLine(InterbankRateChartContainer)],
  ['自定义指数历史K线图', buildKLine(CustomKLineChartContainer)],
  ['银行间债券历史行情', buildKLine(BondHistoryChartContainer)],
  ['相似K线图', buildKLine(SimilarKlineChartContainer)],
  ['相似K线图横屏', buildKLine(SimilarKlineChartContainer)],
  ['相关性分析图', CreateCorrelationChart],
  ['价差分析图', CreateSpreadAnalysisChart],
  ['分钟走势图', CreateMinuteChartContainer],
  ['国际外汇Tick图', buildTicks(GlobalForeignTickChartContainer)],
  ['国际外汇历史Tick图', buildTicks(GlobalForeignHistoryTickChartContainer)],
  ['多线Tick图', buildTicks(MultiTickChartContainer)],
  ['外汇Tick图', buildTicks(MultiTickChartContainer, FOREIGN)],
  ['外汇历史Tick图', buildTicks(MultiHistoryTickChartContainer, FOREIGN)],
  ['沪深港通分时图', CreateHSGTChart],
] as const

/** The container of each kind. The facade's calls have their types from these. */
export type ChartKinds = { [Kind in (typeof kinds)[number] as Kind[0]]: ReturnType<Kind[1]> }

/**
 * Widened to plain string keys, since an option's `Type` can be any text. The exact names and
 * containers live on in `ChartKinds` only, for which the table needs its `as const`. Were a name
 * entered twice, the later entry would win here.
 */
export const builders = new Map<string, Builder>(kinds)
