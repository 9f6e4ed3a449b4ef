/*
 * Holds the starting rates of currency pairs, money rates and gold as tables of text, and turns
 * them into drafts of securities. Each list is mapped through one helper, which fills in the
 * common fields and lets the caller override them. A pair can yield several drafts, told apart by
 * the ending of the code, so one row added to a table can add more than one security.
 */
import type { Kind, KindName } from '../security'
import { readRows, type Draft } from './draft'

/** Currency pairs: letters, name, rate, decimals. */
const pairs = readRows(`
  USDCNY 美元对人民币 7.2985 4
  EURCNY 欧元对人民币 7.6102 4
  JPYCNY 日元对人民币 4.6325 4
  HKDCNY 港元对人民币 0.9397 5
  GBPCNY 英镑对人民币 9.1721 4
  AUDCNY 澳元对人民币 4.5601 4
  CADCNY 加元对人民币 5.0812 4
  CHFCNY 瑞郎对人民币 8.1233 4
  SGDCNY 新元对人民币 5.3821 4
  NZDCNY 新西兰元对人民币 4.1277 4
`)

/**
 * Rows with CNH in their letters are quoted under RDNQ but get no record of trades; the others get
 * both.
 */
const worldPairs = readRows(`
  USDCNH 美元对离岸人民币 7.3025 4
  EURUSD 欧元对美元 1.0431 4
  GBPUSD 英镑对美元 1.2568 4
  USDJPY 美元对日元 157.42 2
  AUDUSD 澳元对美元 0.6248 4
  NZDUSD 新西兰元对美元 0.5655 4
  USDCAD 美元对加元 1.4365 4
  USDCHF 美元对瑞郎 0.8985 4
  USDHKD 美元对港元 7.7662 4
  USDSGD 美元对新元 1.3561 4
  EURGBP 欧元对英镑 0.8300 4
  EURJPY 欧元对日元 164.21 2
  EURCHF 欧元对瑞郎 0.9372 4
  GBPJPY 英镑对日元 197.85 2
  AUDJPY 澳元对日元 98.36 2
  CNHJPY 离岸人民币对日元 21.55 3
  EURCNH 欧元对离岸人民币 7.6171 4
  GBPCNH 英镑对离岸人民币 9.1778 4
  AUDCNH 澳元对离岸人民币 4.5626 4
  HKDCNH 港元对离岸人民币 0.9403 5
  CNHHKD 离岸人民币对港元 1.0635 4
`)

/**
 * The term becomes part of the code: ON gives CNYSHIBORON. Just three columns are passed on, so
 * decimals added here would have no effect.
 */
const shiborRates = readRows(`
  ON 隔夜 1.45
  1W 1周 1.72
  2W 2周 1.85
  1M 1个月 1.70
  3M 3个月 1.69
  6M 6个月 1.70
  9M 9个月 1.71
  1Y 1年 1.72
`)

const repoRates = readRows(`
  DR001 存款类隔夜回购 1.43
  DR007 存款类7天回购 1.76
  DR014 存款类14天回购 1.88
  R001 隔夜质押式回购 1.52
  R007 7天质押式回购 1.95
  R014 14天质押式回购 2.08
  R1M 1个月质押式回购 2.11
`)

const goldContracts = readRows(`
  AU9999 黄金9999询价 618.5
  AU9995 黄金9995询价 618.1
`)

const rate = (
  row: string[],
  market: string,
  type: string,
  kind: KindName,
  rest: Partial<Draft> = {},
): Draft => {
  // A row without a fourth column leaves traits undefined, so the draft sets no decimals of its
  // own.
  const [code = '', name = '', base, decimals] = row
  const traits: Partial<Kind> | undefined = decimals ? { decimals: Number(decimals) } : undefined
  // rest is spread last, so it replaces what the row gave: USDCNY becomes USDCNY.T, and the 401 of
  // gold takes the place of 801.
  return { code, name, market, type, kind, base: Number(base), traits, category: 801, ...rest }
}

/** A trailing ".T" is the record of a pair's trades; its quotes and its parity are asked for beside it. */
export const rateDrafts = (): Draft[] => [
  ...pairs.map((row) => rate(row, 'FXCFES', 'FSRH', 'onshorePair', { code: `${row[0]}.T` })),
  ...worldPairs
    .filter(([code = '']) => !code.includes('CNH'))
    .map((row) => rate(row, 'FXCFES', 'FSRX', 'crossPair', { code: `${row[0]}.T` })),
  ...pairs.map((row) =>
    rate(row, 'FXCFES', 'RBD', 'fixing', { code: `${row[0]}.CPR`, name: `${row[1]}中间价` }),
  ),
  rate(['CFETSRMB.I', 'CFETS人民币汇率指数', '101.2', '2'], 'FXCFES', 'RMBI', 'fixing'),
  rate(['BISRMB.I', 'BIS货币篮子人民币汇率指数', '105.6', '2'], 'FXCFES', 'RMBI', 'fixing'),
  rate(['SDRRMB.I', 'SDR货币篮子人民币汇率指数', '95.1', '2'], 'FXCFES', 'RMBI', 'fixing'),
  ...worldPairs.map((row) =>
    rate(row, 'RDNQ', 'FSQ', 'pair', { code: `${row[0]}.ZIVE`, name: `${row[1]}即期报价` }),
  ),
  ...shiborRates.map(([term = '', name = '', base = '']) =>
    rate([`CNYSHIBOR${term}`, `SHIBOR${name}`, base], 'MMCFES', 'CBSA', 'moneyRate', {
      category: 309,
    }),
  ),
  ...repoRates.map((row) => rate(row, 'MMCFES', 'CPR', 'moneyRate', { category: 522 })),
  ...goldContracts.map((row) =>
    rate(row, 'AUCFES', 'GSRX', 'gold', { code: `${row[0]}.T`, category: 401 }),
  ),
]
