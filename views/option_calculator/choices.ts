/*
 * The fixed choices of the option calculator: lists of captions with the values that go to the
 * server, and the modes the calculator can be in. `modes` ties a tab to a market filter and to the
 * flags that decide how an option is loaded and priced.
 */
import type { WizardMarketFilter } from '@/contract/services/market'

/**
 * The list follows the order in which the captions are written, which matters where the first
 * entry is the default.
 */
const choices = <Value>(byName: Record<string, Value>) =>
  Object.entries(byName).map(([name, value]) => ({ name, value }))

export const optionTypes = choices({ 认购: '0', 认沽: '1' })
export const exerciseStyles = choices({ 欧式: 'E', 美式: 'A' })
export const averageTypes = choices({ 算术平均: '1', 几何平均: '0' })

/**
 * Zero is falsy, so compare with `===` and never test the type for truth.
 */
export const TYPED_VOLATILITY = 0
export const volatilityTypes = choices({
  历史价格波动率: 1,
  SMA波动率: 2,
  EWMA波动率: 3,
  自定义: TYPED_VOLATILITY,
})

/**
 * Stands among the curve keys but is none, so no rate may be asked for under it.
 */
export const TYPED_RATE = 'custom'
export const DEFAULT_CURVE = 'CNYSHIBOR1M.MMCFES'
export const riskfreeRateList = choices({
  Shibor隔夜: 'CNYSHIBORON.MMCFES',
  Shibor1周: 'CNYSHIBOR1W.MMCFES',
  Shibor2周: 'CNYSHIBOR2W.MMCFES',
  Shibor1月: DEFAULT_CURVE,
  Shibor3月: 'CNYSHIBOR3M.MMCFES',
  Shibor6月: 'CNYSHIBOR6M.MMCFES',
  Shibor9月: 'CNYSHIBOR9M.MMCFES',
  Shibor1年: 'CNYSHIBOR1Y.MMCFES',
  自定义: TYPED_RATE,
})

/** Models by the style that the server is told. The first one is the usual one. */
export const modelsOf: Record<string, { name: string; value: number }[]> = {
  E: choices({ 'B-S模型': 1, 二叉树模型: 0 }),
  A: choices({ BAW模型: 2, 二叉树模型: 0 }),
  S: choices({ 亚式解析模型: 3 }),
}

export const tabs = [{ name: '简单期权' }, { name: '亚式期权' }]

/**
 * `name` alone does not identify a mode, as two of them share one; `tab` tells them apart.
 */
export interface Mode {
  tab: number
  name: string
  filterMarket: WizardMarketFilter[]
  /** The terms are those of a contract, and not the user's to change. */
  isListed?: boolean
  isAsian?: boolean
}

const anyUnderlying = {
  secuMarket:
    '10,11,13,15,20,31,32,33,34,35,36,37,38,41,42,43,44,45,46,47,48,49,50,51,52,83,18,72,51,12,650',
  nSecuCategoryOne: '110000,310000,410000,510000,610000',
}
const currencies = { secuMarket: '650', nSecuCategoryOne: '610000' }

/**
 * The position counts: the calculator starts in the first mode.
 */
export const modes: Mode[] = [
  { tab: 0, name: '虚拟期权', filterMarket: [anyUnderlying] },
  { tab: 0, name: '场内期权', filterMarket: [anyUnderlying], isListed: true },
  { tab: 1, name: '虚拟期权', filterMarket: [currencies], isAsian: true },
]
