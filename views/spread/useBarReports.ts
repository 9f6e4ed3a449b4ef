/*
 * Turns the state of the bar into usage events whose names begin with the caller's prefix. Two
 * watchers compare the config with what it was and report by themselves, while the returned
 * function reports a period when it is called.
 */
import { watch } from 'vue'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { Timeline } from '@/dictionaries/series/align'
import { Calculation } from '@/dictionaries/series/spread'
import { legCodesOf, periodName, priceTypeName, type SpreadConfig } from './config'

/**
 * The report looks names up by position, with the timeline type as the index, so the order
 * matters.
 */
export const timelines = [
  { value: Timeline.Union, name: '时间轴并集' },
  { value: Timeline.Intersection, name: '时间轴交集' },
]

/**
 * Both what is watched and what is sent: a field added here also triggers reports.
 */
const formulaOf = (config: SpreadConfig) => ({
  ...legCodesOf(config),
  long_multiplier: config.multiW,
  long_addend: config.multiC,
  long_price_type: priceTypeName(config.multiPriceType),
  short_multiplier: config.shortW,
  short_addend: config.shortC,
  short_price_type: priceTypeName(config.shortPriceType),
  calculation_model: config.calculateType === Calculation.Difference ? '差值计算' : '比值计算',
})

/** Reports the use of the bar: changes of the formula and the timeline by itself, a choice of period when called. */
export function useBarReports(config: () => SpreadConfig, prefix: string) {
  // The object is new each time, so its text is compared; an equal formula in a new config reports
  // nothing.
  watch(
    () => JSON.stringify(formulaOf(config())),
    () =>
      usageTracker.trackEventDataChange({ eventName: `${prefix}_param`, ...formulaOf(config()) }),
  )
  // The currency setting goes along as it stands, but its own change sends nothing here.
  watch(
    () => config().timelineType,
    (type) =>
      usageTracker.trackEventCommonDataChange({
        eventName: `${prefix}_common_param`,
        timeline_mode: timelines[type]?.name,
        exchange_rate_model: config().CNYType ? '勾选汇率换算' : '不勾选汇率换算',
      }),
  )
  return (tabType: number) =>
    void usageTracker.trackEventChartPeriodChange({
      eventName: `${prefix}_period`,
      chart_period: periodName(tabType),
      operation_type: '点击操作',
      ...legCodesOf(config()),
    })
}
