/*
 * Keeps what the user has chosen for the seasonal charts and turns it into a request. The choice
 * is stored flat, with the fields of both instruments numbered 1 and 2, which `legFields` writes
 * and `legOf` reads back. `useChoice` lays the stored fields over defaults that move with the
 * date, and `requestOf` builds legs and a time range from the result.
 */
import { computed } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'
import { getSeasonalCycleTimeRange } from '@/app_shell/utils/dateUtils'
import { fromStored, toStored, type StoredSecurity } from '@/components/analysis/parameters'
import { useAsOfToday } from '@/components/common/dates/useTimeRange'
import type { StockCodeKey } from '@/contract/security'
import { beijingNow } from '@/dictionaries/time/dates'
import { CalculateType } from './seasons'

type Leg = 1 | 2
/**
 * Adds the leg's number to each field: `prodCode` becomes `prodCode1`.
 */
type Numbered<Number extends Leg> = {
  [Field in keyof StoredSecurity as `${Field}${Number}`]: string
}

/** What the user has chosen, as it is stored. */
export interface ControllerData extends Numbered<1>, Numbered<2> {
  calculateType: number
  startYear: string
  endYear: string
  /** 1: years of the calendar; 2: years that end with the present month. */
  dateType: number
}

export const legFields = <Number extends Leg>(leg: Number, security?: StockCodeKey) =>
  Object.fromEntries(
    Object.entries(toStored(security)).map(([field, value]) => [field + leg, value]),
  ) as Numbered<Number>

/**
 * A leg without a code counts as not chosen, whatever its other fields hold.
 */
export const legOf = (choice: ControllerData, leg: Leg) =>
  choice[`prodCode${leg}`]
    ? fromStored({
        prodCode: choice[`prodCode${leg}`],
        displayProdCode: choice[`displayProdCode${leg}`],
        prodName: choice[`prodName${leg}`],
        financeMic: choice[`financeMic${leg}`],
        hqTypeCode: choice[`hqTypeCode${leg}`],
      })
    : undefined

/**
 * Five years with the present one: 2022 to 2026 in 2026.
 */
const defaultChoice = (year = beijingNow().getFullYear()): ControllerData => ({
  calculateType: CalculateType.Single,
  startYear: String(year - 4),
  endYear: String(year),
  dateType: 1,
  ...legFields(1, {
    prod_code: 'CU888',
    prod_name: '沪铜主力合约',
    finance_mic: 'XSGE',
    hq_type_code: 'FC.METAL',
  }),
  ...legFields(2),
})

/** A choice as it is stored: years that nobody has chosen go on with the calendar. */
type StoredChoice = Omit<ControllerData, 'startYear' | 'endYear'> &
  Partial<Pick<ControllerData, 'startYear' | 'endYear'>>

export function useChoice() {
  const usual = useAsOfToday(() => defaultChoice())
  const stored = useStored<StoredChoice>('dataControllerStorage', usual)
  return computed<ControllerData>({
    // Stored fields win; years left out of storage come from the present defaults.
    get: () => ({ ...usual.value, ...stored.value }),
    set({ startYear, endYear, ...others }) {
      // Years equal to the defaults are left out, even if the user picked them. In 2026, 2022 to
      // 2026 is not stored and becomes 2023 to 2027 a year later, while 2021 to 2026 is stored and
      // stays. One differing year is enough to store both.
      const isUsual = startYear === usual.value.startYear && endYear === usual.value.endYear
      stored.value = isUsual ? others : { startYear, endYear, ...others }
    },
  })
}

/** Nothing while an instrument is missing. */
export function requestOf(choice: ControllerData) {
  const { calculateType, dateType, startYear, endYear } = choice
  const wanted: Leg[] = calculateType === CalculateType.Single ? [1] : [1, 2]
  // A missing leg adds nothing to the list, so a shorter list shows that one is missing.
  const legs = wanted.flatMap((leg) => legOf(choice, leg) ?? [])
  if (legs.length < wanted.length) return undefined
  // The years are stored as text, and the unary plus makes them numbers.
  const [start, end] = getSeasonalCycleTimeRange(+startYear, +endYear, dateType)
  return { calculateType, dateType, legs, timeRange: [+start, +end] as const }
}

export type SeasonalRequest = NonNullable<ReturnType<typeof requestOf>>
