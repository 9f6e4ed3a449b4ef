import type { DataBrowserReply } from '@/contract/server'
import { queryInBody } from './quote'
import { nameRefusal } from './refused'

type Row = Record<string, unknown>

/** A record or a list. One damaged row must not cost a screen all the others. */
const isRow = (row: unknown) => typeof row === 'object' && row !== null

/** The data browser answers a query that failed like any other. */
async function query<T>(ApiName: string, fields: object) {
  const asked = { ApiName, WriteType: 'json2' as const, Compress: 'false', ...fields }
  const reply = (await queryInBody(asked).catch(nameRefusal)) as Partial<DataBrowserReply<T>>
  const { data, success, code } = reply
  if (!data?.rows || success !== '1' || code !== '200')
    throw new Error(`The data browser has no answer for ${ApiName}`)
  return { ...data, rows: data.rows.filter(isRow) }
}

/** All rows of a named query: records by column, or lists with the `WriteType` "json". */
export async function queryRows<T = Row>(ApiName: string, fields: object = {}): Promise<T[]> {
  return (await query<T>(ApiName, fields)).rows
}

/** All rows with the names of the columns in their order, for a query whose columns are not known beforehand. */
export async function queryTable<T = Row>(ApiName: string, fields: object) {
  const { rows, columnmeta } = await query<T>(ApiName, fields)
  return { rows, columns: Object.keys(columnmeta ?? {}) }
}

/** One page of the rows, counted from 1, and how many there are in all. */
export async function queryPage<T = Row>(
  ApiName: string,
  fields: object,
  Page: { PageNo: number; PageSize: number },
) {
  const { rows, attributes } = await query<T>(ApiName, { ...fields, Page })
  return { rows, total: Number(attributes.queryfound) }
}

/** An indicator by its number, which then names its column too, or with a name and parameters. */
export type Indicator = number | string | { Code: number | string; Alias: string; Params?: object }

/** Indicators of securities by the data service's own codes: a row for each, with that code as `secucode`. */
export async function indicatorRows<T = Row>(
  GilCodes: readonly string[],
  indicators: readonly Indicator[],
) {
  if (!GilCodes.length) return []
  const IndicatorExps = indicators.map((each) =>
    typeof each === 'object' ? each : { Alias: String(each), Code: each },
  )
  return queryRows<T & { secucode: string }>('DataBrowser', {
    GilCodes,
    SectorNums: [],
    IndicatorExps,
  })
}
