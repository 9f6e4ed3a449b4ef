import type { IndicatorKey } from '@/chart_engine'

/** An indicator that the user may put into a window below the prices. */
export interface IndexControlItem {
  indexType: string
  name: string
  indexName: string
}

const itemsOf = (captions: Readonly<Record<string, string>>): IndexControlItem[] =>
  Object.entries(captions).map(([name, indexName]) => ({ indexType: name, name, indexName }))

/** Captions of indicators, by the keys of their scripts. */
type Captions = Partial<Record<IndicatorKey, string>>

/** What stands in the strip of indicators until the user changes it. */
const strip = {
  MACD: '平滑异同平均',
  KDJ: '经典版KDJ',
  RSI: '相对强弱指标',
  WR: '威廉指标',
  BIAS: '乖离率',
  ASI: '振动升降指标',
  VR: '成交量变异率',
  DPO: '区间震荡线',
  TRIX: '三重指数平均线',
  DMA: '平均差',
  BBI: '多空指标',
} satisfies Captions

/** Everything that may stand in the strip. */
const alternatives = {
  ...strip,
  DMI: '趋向指标',
  OBV: '能量潮',
  WAD: '威廉多空力度线',
  PSY: '心理线',
  ATR: '真实波幅',
  PVI: '正成交量指标',
  ARBR: '人气意愿指标',
  MTM: '动量线',
  EXPMA_S: '指数平均线(副图)',
} satisfies Captions

/** What can lie over the prices. */
const overPrices = {
  MA: '均线',
  BOLL: '布林带',
  ENE: '轨道线',
  SAR: '抛物线',
  EXPMA: '指数平均线',
  DKX: '多空线',
} satisfies Captions

/** Everything that users choose by its name; each has its settings. */
export type IndicatorName = keyof typeof alternatives | keyof typeof overPrices

/** What a day by the minute can show. */
export const trendIndicators: readonly IndexControlItem[] = [
  ...itemsOf(strip).slice(0, 3),
  ...itemsOf({ BOLL: '布林线' }),
]

export const mainIndicators = itemsOf(overPrices).map(({ name, indexName }) => ({
  name,
  indexName,
  value: name === 'MA' ? 'MA6' : name,
}))

export const stripIndicators = () => itemsOf(strip)
export const alternativeIndicators = () => itemsOf(alternatives)
