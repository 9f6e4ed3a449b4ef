import { changeChineseUnit } from '@/dictionaries/format/numbers'
import { list } from '../../http/call'
import { indicatorValue } from '../indicators'
import { bySecurity, type Queries, type Query } from './query'

interface Expression {
  Code: string
  Alias: string | number
}

/** Margin loans, and what a company sold and earned: nobody reads twelve digits. */
const amounts = new Set(['22001', '21999', '12848', '10709', '10703', '52964'])

/** One row a security, one member an indicator; members are written in lower case. */
const dataBrowser: Query = (source, query) => {
  const expressions = (query.IndicatorExps ?? []) as Expression[]
  return bySecurity(source, list(query, 'GilCodes')).map((security) => ({
    secucode: security.gilCode,
    secuabbr: security.name,
    ...Object.fromEntries(
      expressions.map(({ Code, Alias }) => {
        const value = indicatorValue(Code, { source, security })
        return [
          String(Alias).toLowerCase(),
          amounts.has(String(Code)) && value !== null ? changeChineseUnit(value) : value,
        ]
      }),
    ),
  }))
}

/** Fund values by numbered columns. */
const customService: Query = (source, query) => {
  const codes = (query.Codes ?? []) as [string, number][]
  const ids = list(query, 'Indexs')
  return codes.flatMap(([code]) => {
    const security = source.market.universe.byGilCode.get(code)
    if (!security) return []
    const values = ids.map((id) => [id, indicatorValue(id, { source, security })])
    return [{ codes: code, ...Object.fromEntries(values) }]
  })
}

export const indicatorQueries: Queries = { DataBrowser: dataBrowser, CustomService: customService }
