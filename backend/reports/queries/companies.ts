import { text } from '../../http/call'
import { companyOf } from '../../market/shares'
import { round } from '../../quote/numbers'
import { indicatorValue } from '../indicators'
import { bySecurity, type Queries, type Query } from './query'

/** The figures of the fundamentals panel, by their kind. */
const companyFigures: Query = (source, query) => {
  const [security] = bySecurity(source, [text(query, 'GilCode')])
  if (!security?.shares) return []
  const { earningsPerShare, bookPerShare, revenue, profit } = companyOf(security)
  const year = Math.floor(source.market.moment(security).date / 10_000)
  const growth = (id: string) => indicatorValue(id, { source, security })
  if (text(query, 'InterType') === '2') {
    const years = {
      epsbeforetwoyear: -2,
      epsbeforeyear: -1,
      epsnewest: 0,
      forecastepsoneyear: 1,
      forecastepstwoyear: 2,
      forecastepsthreeyear: 3,
    }
    return [
      Object.fromEntries(
        Object.entries(years).flatMap(([name, ahead]) => [
          [name, round(earningsPerShare * 1.1 ** ahead, 3)],
          [`${name}time`, String(year - 1 + ahead)],
        ]),
      ),
    ]
  }
  return [
    {
      newestreportdate: `${year}-09-30`,
      annualreportdate: `${year - 1}-12-31`,
      totaloperatingrevenuenewest: Math.round(revenue * 0.75),
      operatingprofitnewest: Math.round(profit * 0.9),
      netprofitnewest: Math.round(profit * 0.75),
      netoperatingcashflownewest: Math.round(profit * 0.8),
      netassetsnewest: Math.round(bookPerShare * security.shares),
      totaloperatingrevenueratio: growth('53020'),
      operatingprofitratio: growth('53030'),
      netprofitratio: growth('28677'),
      netoperatingcashflowratio: growth('22801'),
      netassetsratio: growth('21705'),
    },
  ]
}

export const companyQueries: Queries = { FTFinaData: companyFigures }
