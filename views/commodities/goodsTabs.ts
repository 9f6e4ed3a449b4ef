import type { GoodsOrderGroup } from '@/dictionaries/codes/goodsOrder'

export interface GoodsTab {
  name: string
  marketCodes: readonly string[]
  /** What the sub-tabs are derived from, and the products grouped by. */
  key: GoodsOrderGroup['key']
  /** Only some products of the markets are shown. */
  filter?: boolean
  /** The sub-tabs are exactly those of `goodsOrder`, and the tab has no list but theirs. */
  strictUseConfigSubtabs?: boolean
}

export const CCI_INDICES = '中证商品指数'

const exchanges = (key: GoodsTab['key'], markets: Record<string, string>): GoodsTab[] =>
  Object.entries(markets).map(([name, market]) => ({ name, marketCodes: [market], key }))

const withNightTrading = ['CCFX', 'XSGE', 'XINE', 'XDCE', 'XZCE', 'SHGE']

export const goodsTabs: GoodsTab[] = [
  { name: CCI_INDICES, marketCodes: ['CCI'], key: 'hq_type_code', filter: true },
  ...exchanges('name', {
    中金所: 'CCFX',
    上期所: 'XSGE',
    上能源: 'XINE',
    大商所: 'XDCE',
    郑商所: 'XZCE',
    广期所: 'XGFE',
    上金所: 'SHGE',
  }),
  { name: '夜盘合约', marketCodes: withNightTrading, key: 'name', filter: true },
  { name: '主力合约', marketCodes: [...withNightTrading, 'XGFE'], key: 'name', filter: true },
  { name: '商品指数', marketCodes: ['DRAQ-I'], key: 'name', strictUseConfigSubtabs: true },
  ...exchanges('hq_type_code', {
    CME: 'CMES',
    CBOT: 'XCBT',
    COMEX: 'XCEC',
    NYMEX: 'XNYM',
    ICE美国: 'ICEU',
    ICE欧洲: 'ICEE',
  }),
]

/** The tab that a menu entry means by a market code. */
export const tabOfMarket = (market = '') =>
  goodsTabs.find(({ marketCodes }) => marketCodes.includes(market)) ?? goodsTabs[0]!
