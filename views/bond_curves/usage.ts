/*
 * Sends the usage events of the yield curve screen, without waiting for the tracker.
 */
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import type { CurveChoice, CurveFamily } from './families'

export const reportCurve = ({ title }: CurveFamily, { name }: CurveChoice) =>
  void usageTracker.trackYieldCurveSelect({
    eventName: 'bond_yield_curve_select_variety',
    bond_curve_type: title,
    bond_type: name,
  })

/**
 * `details` come last and may replace the members above.
 */
export const reportChart = ({ title }: CurveFamily, chart: string, details: object) =>
  void usageTracker.trackYieldCurveChartOperate({
    eventName: 'bond_yield_curve_quote_chart_operate',
    operation_variety: chart,
    bond_curve_type: title,
    ...details,
  })

/**
 * The names are joined by commas in one text; with nothing checked it ends after the dash.
 */
export const reportChecks = (family: CurveFamily, chart: string, checked: { name: string }[]) =>
  reportChart(family, chart, {
    operation_type: `勾选示例-${checked.map(({ name }) => name).join()}`,
  })
