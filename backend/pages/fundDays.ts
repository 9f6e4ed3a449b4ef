import type { Security } from '../market/security'
import { dateOfIndex } from '../market/time/rules'
import type { QuoteSource } from '../quote/source'
import { dashed } from '../reports/indicators'
import { fundQueries } from '../reports/queries/funds'
import { rateText } from './market'

/** What a fund publishes of a day; of a money-market fund also its income. */
interface FundDay {
  infodate: string
  pdgr: number
  changepct: number
  annualization?: number
  profit?: number
}

type Column = [head: string, textOf: (day: FundDay) => string]

const values: Column[] = [
  ['日期', ({ infodate }) => infodate],
  ['单位净值', ({ pdgr }) => pdgr.toFixed(4)],
  ['涨幅', ({ changepct }) => rateText(changepct)],
]

const incomes: Column[] = [
  values[0]!,
  ['七日年化', ({ annualization }) => `${annualization!.toFixed(3)}%`],
  ['万份收益', ({ profit }) => profit!.toFixed(4)],
]

/** An open-end fund has no prices, but one net value a day that is out on the next. The latest day first. */
export function fundDays(source: QuoteSource, fund: Security, count: number) {
  const first = source.market.moment(fund).dayIndex - count
  const query = { GilCode: fund.gilCode, BeginDate: dashed(dateOfIndex(fund, first)) }
  const days = fundQueries['FT.Fundamentals.Fund.MarketTrend']!(source, query) as FundDay[]
  const columns = fund.fund!.income ? incomes : values
  days.reverse()
  return {
    head: columns.map(([head]) => head),
    rows: days.map((day) => columns.map(([, textOf]) => textOf(day))),
  }
}
