/*
 * Gathers the queries of all subjects under their names and answers a request for any one of them.
 * Queries for named tables are tried first and returned as they are; the others yield rows, which
 * are sorted, cut to a page and, if asked, stripped of their column names. The single queries
 * therefore need not know of sorting or paging.
 */
import type { DataBrowserReply } from '@/contract/server'
import { text, type Params } from '../../http/call'
import type { QuoteSource } from '../../quote/source'
import { fundRankingQueries } from '../funds/ranking'
import { relatedFundQueries } from '../funds/related'
import { mapSecurities } from '../securities'
import { bankRateQueries } from './bankRates'
import { benchmarkQueries } from './benchmarks'
import { bondSearchQueries } from './bondSearch'
import { companyQueries } from './companies'
import { connectQueries } from './connect'
import { fundQueries, fundTableQueries } from './funds'
import { futureQueries } from './futures'
import { indicatorQueries } from './indicators'
import { optionQueries } from './options'
import type { Queries } from './query'
import { sectorQueries } from './sectors'

/**
 * With the spreads a later group silently replaces an earlier query of the same name, so names
 * must be unique across groups.
 */
const queries: Queries = {
  'JY.Share.SecuCategory.SingleMapping': mapSecurities,
  ...benchmarkQueries,
  ...companyQueries,
  ...connectQueries,
  ...bondSearchQueries,
  ...fundQueries,
  ...fundRankingQueries,
  ...relatedFundQueries,
  ...futureQueries,
  ...indicatorQueries,
  ...optionQueries,
  ...sectorQueries,
}

interface Sort {
  Field: string
  /**
   * Only "desc" sorts downwards; anything else sorts upwards.
   */
  Sort: string
}

function sorted(rows: object[], sorts: Sort[]): object[] {
  // Further sorts are ignored. Fields are matched in lower case, GilCode finding gilcode, so a
  // query must name its columns that way to be sortable.
  const [first] = sorts
  const field = first?.Field.toLowerCase() ?? ''
  // The first row speaks for all: a column it lacks leaves the rows in the order of the query.
  if (!rows[0] || !(field in rows[0])) return rows
  const direction = first!.Sort === 'desc' ? -1 : 1
  const valueOf = (row: object) => (row as Record<string, string | number | null>)[field]!
  // Equal values keep their order from page to page, and what has none stands last.
  const compare = (a: object, b: object) =>
    valueOf(a) === valueOf(b) ? 0 : valueOf(a) < valueOf(b) ? -direction : direction
  // Filtering makes a copy, so sorting does not touch the query's own array. Rows with null are
  // kept out of the comparison and follow at the end in both directions.
  const known = rows.filter((row) => valueOf(row) !== null).sort(compare)
  return [...known, ...rows.filter((row) => valueOf(row) === null)]
}

/** A query nobody knows finds nothing; that is no failure, but whoever has just written it should hear of it. */
export function answerQuery(source: QuoteSource, query: Params): DataBrowserReply<object> {
  const name = text(query, 'ApiName')
  const run = queries[name]
  if (!run)
    console.error(
      `The data browser finds nothing for "${name}": backend/reports/queries/ has no such query`,
    )
  // Sorting comes before paging, so that pages are slices of one order, and the count reported
  // below is that of all rows, not of the page.
  const all = sorted(run?.(source, query) ?? [], (query.Sorts ?? []) as Sort[])
  const page = query.Page as { PageNo?: number; PageSize?: number } | undefined
  // Without a page size, or with 0, the page holds everything.
  const size = Number(page?.PageSize) || all.length
  // Pages count from 1: page 3 of 20 rows starts at index 40.
  const start = ((Number(page?.PageNo) || 1) - 1) * size
  const rows = all.slice(start, start + size)
  return {
    success: '1',
    code: '200',
    data: {
      // "json" names no columns; "json2" does.
      rows: query.WriteType === 'json' ? rows.map((row) => Object.values(row)) : rows,
      attributes: { queryfound: String(all.length) },
    },
  }
}

const tableQueries: Record<string, (source: QuoteSource, query: Params) => object> = {
  ...fundTableQueries,
  ...bankRateQueries,
}

/** Any query of the data browser: most answer rows, a few answer named tables. */
export function answerReport(source: QuoteSource, query: Params) {
  // Tables fill the whole of data, without sorting, paging or a count.
  const tables = tableQueries[text(query, 'ApiName')]?.(source, query)
  return tables ? { success: '1', code: '200', data: tables } : answerQuery(source, query)
}
