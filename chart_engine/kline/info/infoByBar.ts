import { IsDayPeriod } from '../../constants/periods'
import type { PriceBar } from '../../types'
import { firstOnOrAfter } from '../exrightsByBar'
import type { KLineInfoRecord } from './infoLayer'

/** The events of each bar, by its date. */
export type InfoData = Map<string, { Data: KLineInfoRecord[] }>

/** Among days an event keeps its date; among longer bars it goes to the first that ends on or after it. */
export function infoByBar(
  records: readonly KLineInfoRecord[],
  bars: readonly PriceBar[],
  period: number,
): InfoData | null {
  if (!IsDayPeriod(period, true)) return null
  const filed: InfoData = new Map()
  for (const record of records) {
    const date = period === 0 ? record.Date : bars[firstOnOrAfter(bars, record.Date)]?.Date
    if (date === undefined) continue
    if (!filed.has(`${date}`)) filed.set(`${date}`, { Data: [] })
    filed.get(`${date}`)!.Data.push(record)
  }
  return filed
}
