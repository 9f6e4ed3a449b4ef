/*
 * Loads the tables of one subject about a fund and has them asked for again while the fund is on
 * screen. useFundTab joins both halves: useFundTables loads by the key of the fund through
 * tablesOf, and publishing tells the refresh timer how often, for which fund and at what hours to
 * reload. The fund is handed on as a function, so that each reading takes the current props.
 */
import { zuf } from '@/app_shell/zuf'
import { useLoad } from '@/components/common/load/useLoad'
import { useRefresh, type RefreshTimer } from '@/components/common/load/useRefresh'
import { recordsIn } from '@/contract/kinds'
import type { StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { clockAtOffset } from '@/dictionaries/market/clock'
import { answeredRecords } from '@/market_data/requests/answeredRecords'
import type { Figures } from '../figures/lines'

/** The rows of each table, by its name. */
export type Tables = Readonly<Partial<Record<string, readonly Figures[]>>>

/** What every tab of the profile gets. */
export interface FundTabProps {
  stockCodeKey: StockCodeKey
  basicInfo?: Tables
}

type Subject = 'BasicInfo' | 'CapitalInfo' | 'FundCompany' | 'FundManager'

const REFRESH_TIME = 300_000
const CHINA = 8

/**
 * Any code but '200' throws, so that a failed request is not taken for a fund without tables.
 * Should two tables share a name, the later one wins.
 */
async function tablesOf(subject: Subject, GilCode: string): Promise<Tables> {
  const ApiName = `FT.Fundamentals.Fund.${subject}`
  const asked = { ApiName, WriteType: 'json2' as const, GilCode, Compress: 'false' }
  const { code, data } = await zuf.api.fin.news.basicPanel(asked)
  if (code !== '200') throw new Error(`${ApiName} was answered with ${code}`)
  const tables = data as unknown as { name: string; rows: Figures[] }[]
  return Object.fromEntries(
    answeredRecords(tables).map(({ name, rows }) => [name, recordsIn(rows)]),
  )
}

/**
 * Empty means that no table came at all; a table without rows still counts as content.
 */
export const useFundTables = (fund: () => StockCodeKey, subject: Subject) =>
  useLoad(
    () => keyOf(fund()),
    (key) => tablesOf(subject, key),
    { isEmpty: (tables) => !Object.keys(tables).length },
  )

/** Funds publish nothing while the exchanges trade. */
export function mayPublish(now: Date) {
  // Read at offset 8, whatever the user's own zone. 934 passes, 935 to 1459 do not, and 1500
  // passes again.
  const { time } = clockAtOffset(now, CHINA)
  return time < 935 || time >= 1500
}

/** When what a fund has published is asked for again. */
export const publishing = (fund: () => StockCodeKey): RefreshTimer => ({
  every: () => REFRESH_TIME,
  subject: () => keyOf(fund()),
  isDue: () => mayPublish(new Date()),
})

/** The tables of a tab, which keeps them fresh. */
export function useFundTab(props: FundTabProps, subject: Subject) {
  const load = useFundTables(() => props.stockCodeKey, subject)
  useRefresh(
    load.reload,
    publishing(() => props.stockCodeKey),
  )
  return load
}
