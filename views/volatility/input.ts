import { toStored, type StoredSecurity } from '@/components/analysis/parameters'
import { timeRangeOf } from '@/components/common/dates/timeRanges'
import { Period } from '@/components/quotes/charts/hub/periods'
import { Basis } from './volatility'

/** What the user has chosen, as it is stored. */
export interface VolatilityInputData extends StoredSecurity {
  /** The windows, in bars. */
  hvData: number[]
  /** The period of the bars. */
  lineTypeValue: number
  annualized: number
  superposeTypeValue: number
  /** Closes or volumes are drawn over the volatilities. */
  isSuperpose: boolean
  timeRangeValue: number
  /** The user's own range, which is kept while another one is chosen. */
  customStartDate?: number
  customEndDate?: number
}

export const defaultInput: VolatilityInputData = {
  ...toStored({
    prod_code: 'CU888',
    prod_name: '沪铜主力',
    finance_mic: 'XSGE',
    hq_type_code: 'FC.METAL',
  }),
  hvData: [5, 15, 30, 60],
  lineTypeValue: Period.Day,
  annualized: 250,
  superposeTypeValue: Basis.Close,
  isSuperpose: false,
  timeRangeValue: 0,
}

export const bases = [
  { name: '收盘价', value: Basis.Close },
  { name: '成交量', value: Basis.Volume },
]

/** The range as of today. */
export const rangeOf = ({ timeRangeValue, customStartDate, customEndDate }: VolatilityInputData) =>
  timeRangeOf(timeRangeValue, { startDate: customStartDate, endDate: customEndDate })
