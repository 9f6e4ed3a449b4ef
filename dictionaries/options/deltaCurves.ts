import type { Choice } from '../choices'

/** What the published Delta parameters of USDCNY may be worked out from. */
export const rmbRates: Choice<number>[] = [
  { name: 'SHIBOR', value: 1 },
  { name: 'SHIBOR3M利率互换收盘曲线', value: 2 },
  { name: 'FR007利率互换收盘曲线', value: 3 },
]

export const spotRates: Choice<number>[] = [
  { name: '中间价', value: 1 },
  { name: '即期询价报价均值', value: 2 },
]

/** "CPR7R": the parity with the swaps on FR007. */
export const deltaCurveName = (rmbRate: number, spotRate: number) =>
  `${['CPR', 'MQR'][spotRate - 1]}${['S', '3S', '7R'][rmbRate - 1]}`

export const deltaBlockOf = (rmbRate: number, spotRate: number) =>
  `FXDELTA.${deltaCurveName(rmbRate, spotRate)}.C.XBFX`
