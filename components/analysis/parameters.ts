/*
 * Holds what the analyses share about their input: the bar periods on offer, the range of bars, a
 * security's stored form and the wording of usage reports. `toStored` and `fromStored` are
 * counterparts and must change together, field by field. In a report, only a custom range adds its
 * two dates to its name.
 */
import { CUSTOM_RANGE, type TimeRangeData } from '@/components/common/dates/timeRanges'
import { Period } from '@/components/quotes/charts/hub/periods'
import type { StockCodeKey } from '@/contract/security'
import type { Choice } from '@/dictionaries/choices'
import { formatNumberTime } from '@/dictionaries/time/dates'

export const barPeriods: Choice<number>[] = [
  { name: '日线', value: Period.Day },
  { name: '周线', value: Period.Week },
  { name: '月线', value: Period.Month },
]

/** Which bars an analysis is made of. Dates are YYYYMMDD. */
export interface BarRange {
  period: number
  startDate: number
  endDate: number
}

export const dateText = (date: number) => formatNumberTime(date, 'yyyy-MM-dd')!

/** A security as the analyses store it. */
export interface StoredSecurity {
  prodCode: string
  displayProdCode: string
  prodName: string
  financeMic: string
  hqTypeCode: string
}

/**
 * Without a security all five fields are empty strings. A missing display code falls back to the
 * plain code, but an empty one is kept, since `??` passes over null and undefined only.
 */
export const toStored = (security?: StockCodeKey): StoredSecurity => ({
  prodCode: security?.prod_code ?? '',
  displayProdCode: security?.display_prod_code ?? security?.prod_code ?? '',
  prodName: security?.prod_name ?? '',
  financeMic: security?.finance_mic ?? '',
  hqTypeCode: security?.hq_type_code ?? '',
})

/**
 * What was missing when stored comes back as an empty string, not as undefined.
 */
export const fromStored = (stored: StoredSecurity): StockCodeKey => ({
  prod_code: stored.prodCode,
  display_prod_code: stored.displayProdCode,
  prod_name: stored.prodName,
  finance_mic: stored.financeMic,
  hq_type_code: stored.hqTypeCode,
})

// As usage reports say it
export const reportedInterval = (range: TimeRangeData) =>
  range.timeRangeValue === CUSTOM_RANGE
    ? `${range.timeRangeName};${range.startDate},${range.endDate}`
    : range.timeRangeName
export const reportedVisibility = (isShown: boolean) => (isShown ? '显示' : '隐藏')
/** Changes within this time are reported as one, in ms. */
export const REPORT_WAIT = 500
