import { readRows, splitCode } from '../draft'
import type { Family } from '../family'

/** Key, name, index, and the points of it that make one yuan. */
const rows = readRows(`
  510300.XSHG 沪深300ETF 000300.XSHG 987
  510050.XSHG 上证50ETF 000016.XSHG 979
  510500.XSHG 中证500ETF 000905.XSHG 997
  588000.XSHG 科创50ETF 000688.XSHG 947
  510003.XSHG 上证180ETF 000010.XSHG 1000
  159915.XSHE 创业板ETF 399006.XSHE 1003
  159919.XSHE 沪深300ETF深 000300.XSHG 970
`)

/** Exchange-traded funds that hold an index, and stray from it by hundredths of a per cent. */
export const indexFunds: Family = {
  market: 'XSHG',
  type: 'EM.ETF',
  kind: 'etf',
  category: 206,
  members: ({ priceOf, walks }) =>
    rows.map(([key = '', name = '', index = '', points]) => ({
      ...splitCode(key),
      name,
      pricing() {
        const [level, premium] = [priceOf(index), walks(`premium ${key}`, 0.0004, 1)]
        return { price: (minute) => (level(minute) / Number(points)) * (1 + premium(minute)) }
      },
    })),
}
