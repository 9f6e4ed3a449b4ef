import type { REDarorContainer } from '../container/redarorContainer'
import type { BaseFrame } from '../frame/windowFrame'
import { CreateMinuteChartContainer } from '../intraday/buildMinute'
import { KLineChartContainer } from '../kline/klineChartContainer'
import type { ChartOption } from '../types'
import { buildKLine } from './buildKLine'

export type AnyContainer = REDarorContainer<BaseFrame>
export type Builder = (canvas: HTMLCanvasElement, option: ChartOption) => AnyContainer

/** The chart kinds by the `Type` of their option. A further kind is one more entry. */
export const builders = new Map<string, Builder>([
  ['历史K线图', buildKLine(KLineChartContainer) as unknown as Builder],
  ['分钟走势图', CreateMinuteChartContainer as unknown as Builder],
])
