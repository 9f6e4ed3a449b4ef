import type { REDarorContainer } from '../container/redarorContainer'
import type { BaseFrame } from '../frame/windowFrame'
import { KLineChartContainer } from '../kline/klineChartContainer'
import type { ChartOption } from '../types'
import { buildKLine } from './buildKLine'

export type AnyContainer = REDarorContainer<BaseFrame>
export type Builder = (canvas: HTMLCanvasElement, option: ChartOption) => AnyContainer

/** The chart kinds by the `Type` of their option. A further kind is one more entry. */
export const builders = new Map<string, Builder>([
  ['历史K线图', buildKLine(KLineChartContainer) as unknown as Builder],
])
