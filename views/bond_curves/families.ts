import { Measure, quoteTypes } from '@/components/bond/codes'
import { columnsOfSet } from '@/components/quotes/live_table/columnSets'
import type { ListedSecurity } from '@/components/quotes/shared/listedSecurity'
import { yieldCurve } from '@/dictionaries/fields/rates'

/** A curve: the key of the block of its tenors, and its name. */
export interface CurveChoice {
  value: string
  name: string
}

/** The curves of one half of the screen. */
export interface CurveFamily {
  title: string
  /** The market code whose members are the family's curves. */
  list: string
  /** In the page's storage. */
  keys: { curve: string; overlays: string; series: string; lines: string }
}

export const curveFamilies: CurveFamily[] = [
  {
    title: '实时收益率曲线',
    list: 'XBBD.BOND.RC',
    keys: {
      curve: 'RealTimeYieldCurveSelected',
      overlays: 'realTimeCurveOverlay',
      series: 'realTimeMultiCheckOptions',
      lines: 'realTimeKlineCheckOptions',
    },
  },
  {
    title: '浮动利率点差实时收益率曲线',
    list: 'XBBD.BOND.SPRC',
    keys: {
      curve: 'FloatInterestYieldCurveSelected',
      overlays: 'floatInterestCurveOverlay',
      series: 'floatInterestMultiCheckOptions',
      lines: 'floatInterestKlineCheckOptions',
    },
  },
]

const [BID, OFFER] = quoteTypes[Measure.Yield]
const MEAN = 1

/** `name` is a line's in the history, `ending` what follows a curve's name across tenors. */
export const sides = [
  { id: 'buy_price', name: '买入', ending: '买价', businessType: BID },
  { id: 'sell_price', name: '卖出', ending: '卖价', businessType: OFFER },
  { id: 'mean_price', name: '均值', ending: '均值', businessType: MEAN },
]

export const PRECISION = 4

const yieldOf = (group: number) => ({ group, field: 'last_px', usualDecimals: PRECISION })

export const tenorColumns = columnsOfSet<ListedSecurity>(yieldCurve.yieldCurve, {
  buy_yield: { ...yieldOf(BID), color: 'increase' },
  sell_yield: { ...yieldOf(OFFER), color: 'decrease' },
  mean_yield: yieldOf(MEAN),
})
