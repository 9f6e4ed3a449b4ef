import type { FieldValue } from '@/contract/security'
import type { HistoryTable } from '@/contract/services/market'
import { splitKey } from '@/dictionaries/identity/securities'
import { rowsOf } from '@/dictionaries/series/rowsOf'
import { beginningOfDay } from '@/dictionaries/time/dayBeginning'
import { timeOf } from '@/dictionaries/time/periods'
import { tradingDay } from '@/dictionaries/time/sessions'
import { knownMarketCode, lastQuote, presentDayOf } from '../caches/presentDay'
import { getTradeSectionGroup } from '../caches/tradePeriods'

/** YYYYMMDDHHMM, of the time of a minute or of a tick. */
const minuteOf = ([time]: FieldValue[]) => Number(String(time).slice(0, 12))

/**
 * Leaves in an answer about today what is of the market's present day. A server of history may begin it some moments
 * after the others, and has nothing of it until then.
 */
export async function keepToday(table: HistoryTable, key: string) {
  const rows = rowsOf(table, key)
  const today = presentDayOf(key)
  if (!today || !rows[0] || minuteOf(rows[0]) >= today * 10_000) return
  const { prod_code, finance_mic } = splitKey(key)
  const sections = await getTradeSectionGroup(prod_code, knownMarketCode(key) ?? finance_mic)
  const time = timeOf(lastQuote(key)?.data_timestamp ?? 0)
  const begin = beginningOfDay(tradingDay(sections), today, time)
  table[key] = rows.filter((row) => minuteOf(row) >= begin)
}
