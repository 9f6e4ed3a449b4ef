import type { StockCodeKey } from '@/contract/security'
import { IsForeignCurrency } from '@/dictionaries/market/keyTests'
import * as is from '@/dictionaries/market/recordTests'
import { Period } from '../hub/periods'

export interface PeriodEntry {
  name: string
  value: number
}

/** All periods, in the order of the bar. */
const periods: readonly PeriodEntry[] = [
  { name: '分时', value: Period.Minutes },
  { name: '多日', value: Period.Days },
  { name: 'Tick图', value: Period.Ticks },
  { name: '历史Tick', value: Period.PastTicks },
  { name: '日线', value: Period.Day },
  { name: '周线', value: Period.Week },
  { name: '月线', value: Period.Month },
  { name: '年线', value: Period.Year },
  { name: '1分', value: 1 },
  { name: '5分', value: 2 },
  { name: '15分', value: 3 },
  { name: '30分', value: 4 },
  { name: '60分', value: 5 },
  { name: '120分', value: 13 },
  { name: '240分', value: 14 },
]

export const periodName = (code: number) => periods.find(({ value }) => value === code)?.name

/** The numbers of days that can stand side by side. */
export const dayCounts: readonly PeriodEntry[] = Array.from({ length: 9 }, (_, i) => ({
  name: `${i + 2}日`,
  value: i + 2,
}))

type Test = (security: StockCodeKey) => boolean

const days = [Period.Day, Period.Week, Period.Month, Period.Year]
const currencies = [Period.Ticks, Period.PastTicks, ...days, 1, 2, 3, 4, 5, 14]

/** The first row that fits decides; every other security is traded by the minute. */
const rules: readonly (readonly [tests: readonly Test[], codes: readonly number[]])[] = [
  [
    [
      is.IsInterbankRMBI,
      is.IsInterbankBondForward,
      is.IsInterbankRate,
      is.IsCCICITICS,
      is.IsCCICCCCI,
      is.IsBjConvertibleBond,
      is.IsCSIDayEndIndex,
    ],
    days,
  ],
  [
    [is.IsInterbankRepo, is.IsInterbankBondIndex, is.IsGoldForeign, is.IsGoldForeignForward],
    [Period.Ticks, ...days],
  ],
  [[IsForeignCurrency], currencies],
  [[is.IsCustomIndex], [Period.Minutes, Period.Day]],
  [
    [is.IsFund, is.IsInterbankBond, is.isExchangeBond],
    [Period.Minutes, ...days],
  ],
  [[is.IsGlobalForeignCurrency], currencies],
]
const usual = [Period.Minutes, Period.Days, Period.Ticks, ...days, 1, 2, 3, 4, 5, 13]

/** The periods in which a security is traded. The values of currency funds come once a day. */
export function periodsOf(security: StockCodeKey, isCurrencyFund: boolean): PeriodEntry[] {
  const rule = rules.find(([tests]) => tests.some((test) => test(security)))
  const codes: readonly number[] = isCurrencyFund ? days : (rule?.[1] ?? usual)
  return periods.filter(({ value }) => codes.includes(value))
}

const withoutComparison: readonly Test[] = [
  is.IsGlobalForeignCurrency,
  is.IsInterbankRepo,
  is.IsInterbankBondIndex,
  is.IsInterbankRMBI,
  is.IsInterbankBondForward,
  IsForeignCurrency,
  is.IsInterbankRate,
  is.IsCCICITICS,
  is.IsBjConvertibleBond,
  is.IsFund,
  is.IsCustomIndex,
  is.IsGoldForeign,
  is.IsGoldForeignForward,
  is.IsCSIDayEndIndex,
]

/** Whether the security has a view of several periods side by side. */
export const hasMultiplePeriods: Test = (security) =>
  !withoutComparison.some((test) => test(security))

const ALL_FIT = 820
const NONE_FITS = 270
const ENTRY = 50

/** How many of so many entries a bar of this width has no room for. */
export function countFolded(entries: number, width: number): number {
  if (width >= ALL_FIT) return 0
  const fitting = width < NONE_FITS ? 0 : Math.floor((width - NONE_FITS) / ENTRY) + 1
  return Math.max(0, entries - fitting)
}
