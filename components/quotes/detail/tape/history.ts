import type { FieldValue, StockCodeKey } from '@/contract/security'
import { keyOf } from '@/dictionaries/identity/securities'
import { getTickData } from '@/market_data/history/fetches'
import { readTick, type Tick } from './ticks'

export interface TickPage {
  /** Ticks newer than the page. */
  skipped: number
  /** -1 asks for the whole day. */
  size: number
  /** Which of its series, where a security has several. */
  businessType?: number
}

/** Ticks of today, oldest first. */
export async function loadTicks(
  security: StockCodeKey,
  { skipped, size, businessType }: TickPage,
): Promise<Tick[]> {
  const key = keyOf(security)
  const { tickData } = await getTickData({
    prod_code: key,
    data_count: size,
    ...(skipped && { start_pos: skipped }),
    ...(businessType && { business_type: businessType }),
  })
  return ((tickData.data.tick[key] ?? []) as FieldValue[][]).map(readTick)
}
