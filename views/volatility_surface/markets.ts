import type { Choice } from '@/dictionaries/choices'
import {
  optionMarkets,
  type OptionMarket,
  type OptionMarketCode,
} from '@/dictionaries/options/markets'

/** A market of the surface: an exchange by the number of its sector, or one that is quoted over the counter. */
export interface SurfaceMarket extends Choice<number | OptionMarketCode> {
  /** Nothing for an exchange. */
  options?: OptionMarket
  /** The volatilities of a quote, by their business groups. */
  kinds: readonly Choice<number | undefined>[]
  strikeAxis: string
  termAxis: string
  /** Into how many steps the spline cuts the way from one column to the next. */
  virtualCount: number
}

const exchange = (name: string, value: number): SurfaceMarket => ({
  name,
  value,
  kinds: [{ name: '成交价', value: 1 }],
  strikeAxis: '行权价',
  termAxis: '到期日',
  virtualCount: 4,
})

const overTheCounter = (
  name: string,
  value: OptionMarketCode,
  strikeAxis: string,
): SurfaceMarket => ({
  name,
  value,
  options: optionMarkets[value],
  kinds: optionMarkets[value].groups ?? [{ name: '波动率', value: undefined }],
  strikeAxis,
  termAxis: '期限',
  virtualCount: value === 'XBFXOPV' ? 10 : 4,
})

export const marketList = [
  exchange('中金所', 1906),
  exchange('上期所', 1902),
  exchange('上期能源', 1907),
  exchange('大商所', 1904),
  exchange('郑商所', 1903),
  overTheCounter('CFETS利率互换', 'XBMM.SWN', '偏度'),
  overTheCounter('CFETS利率上下限', 'XBMM', '偏度'),
  overTheCounter('FENICS外汇', 'XBFXOPV', 'Delta'),
  overTheCounter('FENICS利率互换', 'XBSWOPV', '偏度'),
  overTheCounter('FENICS利率上下限', 'XBCFOPV', '执行利率'),
  overTheCounter('FENICS商品', 'XBCMOPV', 'Delta'),
]

export const Model = { Linear: 1, Spline: 2 } as const

export const modelList: Choice<number>[] = [
  { name: '线性', value: Model.Linear },
  { name: '三次样条', value: Model.Spline },
]
