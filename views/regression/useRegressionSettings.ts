/*
 * Holds the stored parameters of the regression and reports their use. Each change goes through
 * `change`, which replaces the whole settings object; `x`, `y` and `range` are derived from it,
 * and a watcher reports the new parameters. Swapping the variables takes the same path and sends
 * an event of its own as well.
 */
import { computed, watch } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { usageTracker } from '@/app_shell/tracking/usageTracker'
import { zuf } from '@/app_shell/zuf'
import { PriceColumn } from '@/components/analysis/pairedBars'
import {
  barPeriods,
  fromStored,
  reportedInterval,
  toStored,
  type StoredSecurity,
} from '@/components/analysis/parameters'
import { useTimeRange, type RangeChoice } from '@/components/common/dates/useTimeRange'
import { Period } from '@/components/quotes/charts/hub/periods'
import { nameIn } from '@/dictionaries/choices'
import { keyOf } from '@/dictionaries/identity/securities'
import { CalculateType } from './regression'

/**
 * The names double as the texts in the usage report, where `nameIn` looks them up by value.
 */
export const priceTypes = [
  { name: '收盘价', value: PriceColumn.Close },
  { name: '最高价', value: PriceColumn.High },
  { name: '最低价', value: PriceColumn.Low },
  { name: '开盘价', value: PriceColumn.Open },
]

export interface RegressionVariable extends StoredSecurity {
  /** Which price. */
  type: number
}

/**
 * `x` reads the independent variable and `y` the dependent one.
 */
interface Settings {
  independentVariableData: RegressionVariable
  dependentVariableData: RegressionVariable
  period: number
  calculateType: number
  timeRangeData: RangeChoice
}

/**
 * The stored form of a security has other field names than the quote's, hence `toStored`; the
 * price type is added to it.
 */
const metal = (prod_code: string, prod_name: string, hq_type_code: string) => ({
  ...toStored({ prod_code, prod_name, hq_type_code, finance_mic: 'XSGE' }),
  type: PriceColumn.Close,
})

const defaults: Settings = {
  independentVariableData: metal('AG888', '沪白银主力合约', 'FC.SILVER'),
  dependentVariableData: metal('AU888', '沪黄金主力合约', 'FC.GOLD'),
  period: Period.Day,
  calculateType: CalculateType.Percent,
  timeRangeData: { timeRangeValue: 0 },
}

/** What is fitted to what, and over which time. It survives a restart. */
export function useRegressionSettings() {
  // Settings are kept under this exact key: with another spelling, those already stored would not
  // be found.
  const settings = useStored('regreesionData', defaults)
  // Assigns a new object instead of editing the old one, because the watcher below is not deep and
  // would miss a change inside it.
  const change = (changes: Partial<Settings>) => {
    settings.value = { ...settings.value, ...changes }
  }

  // Passed as a getter, so that the range follows later changes of the settings.
  const range = useTimeRange(() => settings.value.timeRangeData)
  const x = computed(() => settings.value.independentVariableData)
  const y = computed(() => settings.value.dependentVariableData)

  // Read at the moment of a report, so that after a swap the codes are already the new ones.
  const reportedCodes = () => ({
    dependent_variable_code: keyOf(fromStored(y.value)),
    independent_variable_code: keyOf(fromStored(x.value)),
  })
  const reportChange = () =>
    usageTracker.trackRegressionAnalyzeParam({
      eventName: 'regression_analyze_param',
      ...reportedCodes(),
      dependent_variable_price_type: nameIn(priceTypes, y.value.type),
      independent_variable_price_type: nameIn(priceTypes, x.value.type),
      calculation_model: settings.value.calculateType === CalculateType.Value ? '数值' : '百分比',
      chart_period: nameIn(barPeriods, settings.value.period),
      statistical_interval: reportedInterval(range.value),
    })
  // Runs on changes only, not at the start, so restoring the settings sends no report.
  watch(settings, reportChange)

  function swap() {
    // Both old values are read before the assignment, so neither variable overwrites the other.
    change({ independentVariableData: y.value, dependentVariableData: x.value })
    void zuf.api.sa.track({
      eventName: 'regression_analyze_variable_interchange',
      variable_interchange: '因变量,自变量互换',
    })
  }

  const report = (eventName: string, fields: object) =>
    usageTracker.trackRegressionAnalyzeHide({ eventName, ...reportedCodes(), ...fields })

  return { settings, x, y, range, change, swap, report }
}
