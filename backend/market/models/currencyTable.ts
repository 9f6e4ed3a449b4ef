/*
 * Parses a fixed text table once, when the module loads, into a map from currency code to its
 * figures. Lookups read that map, and the curves take their short and long rates from it.
 */
import { readRows } from '../universe/draft'

export interface Currency {
  name: string
  /** How much of the currency a dollar costs. */
  perDollar: number
  /** Deviation of a day's return against the dollar. */
  daily: number
  /** The central bank's rate, and the yield that the longest terms approach, in per cent. */
  shortRate: number
  longRate: number
}

/**
 * Columns are told apart by position alone: code, name, perDollar, daily, shortRate, longRate.
 */
const rows = readRows(`
  USD 美元 1 0 4.35 4.7
  CNY 人民币 7.2985 0.22 1.4 2.2
  CNH 离岸人民币 7.2985 0.22 1.6 2.35
  EUR 欧元 0.9587 0.5 2.9 2.6
  JPY 日元 157.42 0.62 0.25 2.1
  GBP 英镑 0.7957 0.52 4.7 5
  HKD 港元 7.8 0.03 4.2 3.9
  AUD 澳元 1.6005 0.62 4.35 4.7
  NZD 新西兰元 1.7683 0.62 4.25 4.8
  CAD 加元 1.4365 0.45 3.25 3.4
  CHF 瑞郎 0.8985 0.48 0.5 0.45
  SGD 新加坡元 1.3561 0.3 2.9 2.9
  SEK 瑞典克朗 11.03 0.66 2.5 2.5
  NOK 挪威克朗 11.38 0.7 4.5 3.8
  DKK 丹麦克朗 7.152 0.5 2.6 2.4
  KRW 韩元 1468 0.55 3 2.9
  MYR 林吉特 4.472 0.35 3 4.1
  THB 泰铢 34.15 0.45 2.25 2.7
  RUB 卢布 101.5 1.1 21 15
  ZAR 南非兰特 18.7 0.85 7.75 10.5
  MXN 墨西哥比索 20.2 0.75 10 10.4
  TRY 土耳其里拉 35.2 0.7 47.5 28
  PLN 兹罗提 4.1 0.62 5.75 5.9
  HUF 福林 395 0.7 6.5 6.6
  AED 迪拉姆 3.6725 0.002 4.4 4.7
  SAR 里亚尔 3.75 0.002 5 5.2
  MOP 澳门元 8.034 0.03 4.2 3.9
  TWD 新台币 32.72 0.28 2 1.7
  INR 印度卢比 85.3 0.16 6.5 6.9
  IDR 印尼盾 16190 0.36 6 7.1
  PHP 菲律宾比索 57.95 0.34 5.75 6.2
  BRL 巴西雷亚尔 6.18 0.85 12.25 14
  CLP 智利比索 989 0.8 5 5.8
  CZK 捷克克朗 24.12 0.58 4 4.2
`)

const table = new Map(
  rows.map(([code = '', name = '', ...numbers]): [string, Currency] => {
    // Defaults fill only columns that are absent; text that is no number becomes NaN and passes
    // through.
    const [perDollar = 1, daily = 0, shortRate = 0, longRate = 0] = numbers.map(Number)
    // The deviation turns from per cent into a fraction, so CNY's 0.22 becomes 0.0022, while both
    // rates stay in per cent.
    return [code, { name, perDollar, daily: daily / 100, shortRate, longRate }]
  }),
)

export const isCurrency = (code: string) => table.has(code)

/**
 * Throws on an unknown code, so callers that are unsure ask isCurrency first.
 */
export function currencyOf(code: string): Currency {
  const currency = table.get(code)
  if (!currency) throw new Error(`no currency ${code}`)
  return currency
}
