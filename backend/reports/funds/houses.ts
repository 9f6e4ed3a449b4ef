import { quarterEnds } from '../../market/history/reporting'
import { fraction, hash, hashText, pick } from '../../market/random'
import type { Security } from '../../market/security'
import { dateOfDay } from '../../market/time/calendar'
import { houses } from '../../market/universe/funds'
import { round } from '../../quote/numbers'
import type { QuoteSource } from '../../quote/source'
import { unitsOnExchange } from '../../quote/worth'

const surnames = [...'周陆程沈林顾韩许宋唐冯邓曹彭曾']
const givenNames = '雨桐 景行 知远 书瑶 明哲 嘉禾 思齐'.split(' ')

/** How many managers a house employs. */
const MANAGERS = 7

export const companyName = (house: string) => `${house}基金管理有限公司`

/** A person of a house: its managers by their indices, and behind them whoever leads it. */
function personOf(house: string, index: number) {
  const surname = surnames[(houses.indexOf(house) + index * 2) % surnames.length]!
  return surname + givenNames[index % MANAGERS]!
}

export const leaderOf = (house: string) => personOf(house, MANAGERS)

export const managerOf = ({ fund, seed }: Security) =>
  personOf(fund!.house, hash(seed, 158) % MANAGERS)

/** YYYYMMDD. Most funds have prices from before it; the young ones begin with it. */
export function foundingOf(security: Security) {
  const { seed, listed } = security
  const year = 2008 + Math.floor(fraction(seed, 155) * 14)
  const month = 1 + Math.floor(fraction(seed, 155, 1) * 12)
  return dateOfDay(listed) > 20080101 ? dateOfDay(listed) : year * 10_000 + month * 100 + 15
}

/** The day on which a fund's present manager took it over. */
export const takeoverOf = (fund: Security) =>
  Math.max(foundingOf(fund), (2017 + (hash(fund.seed, 163) % 8)) * 10_000 + 310)

export const trusteeOf = ({ seed }: Security) =>
  pick(['中国工商银行', '中国建设银行', '中国银行', '招商银行', '交通银行'], fraction(seed, 164))

/** The last days of the newest reported quarters, YYYYMMDD. */
export const reportedQuarters = ({ market }: QuoteSource, fund: Security, count = 5) =>
  quarterEnds(market.moment(fund).date, count)

/** A fund's net assets in yuan at the end of a quarter, without one of the last that is reported. */
export function scaleOf(
  source: QuoteSource,
  security: Security,
  quarter = reportedQuarters(source, security, 1)[0]!,
) {
  const { seed, fund, base } = security
  const offExchange = (fund!.style === 'money' ? 4e9 : 2e8) * 60 ** fraction(seed, 165)
  const usual = offExchange + unitsOnExchange(security) * base
  return Math.round(usual * (0.9 + fraction(seed, 166, quarter) * 0.2))
}

export const sumOfScales = (source: QuoteSource, funds: readonly Security[], quarter?: number) =>
  round(funds.reduce((sum, fund) => sum + scaleOf(source, fund, quarter), 0) / 1e8, 2)

export const allFunds = ({ market }: QuoteSource) => market.universe.all.filter(({ fund }) => fund)

export const fundsOfHouse = (source: QuoteSource, house: string) =>
  allFunds(source).filter(({ fund }) => fund!.house === house)

/** The owners of a house, with their shares in per cent. */
export function ownersOf(house: string): [name: string, share: number][] {
  const first = 40 + (hashText(house) % 25)
  const second = Math.round((100 - first) * 0.6)
  return [
    [`${house}控股集团有限公司`, first],
    ['东海国际信托有限公司', second],
    ['员工持股合伙企业', 100 - first - second],
  ]
}
