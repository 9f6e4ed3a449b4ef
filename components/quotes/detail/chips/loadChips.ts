import { zuf } from '@/app_shell/zuf'
import { recordsIn } from '@/contract/kinds'
import type { SnapshotRecord } from '@/contract/security'
import type { Chips, CursorBar, StockChipRecord } from './chips'

const [MINUTES, DAYS] = [1, 6]

/** Some hundred prices each. */
const KEPT = 600

const finished = new Map<string, StockChipRecord>()

type MarketTime = Pick<Partial<SnapshotRecord>, 'market_date' | 'data_timestamp'>

/** Whether a bar is finished by the market's own clock, which its quote tells. */
function isFinished({ date, time }: CursorBar, { market_date, data_timestamp }: MarketTime) {
  const today = Number(market_date)
  return date < today || (date === today && !!time && time < Number(data_timestamp) / 100_000 - 1)
}

/** The chips of a bar. Those of finished bars are kept for the day: a new one may adjust all prices. */
export async function loadChips(
  en_prod_code: string,
  bar: CursorBar,
  now: MarketTime = {},
): Promise<Chips | undefined> {
  const candle_period = bar.time === undefined ? DAYS : MINUTES
  const key = [en_prod_code, now.market_date, bar.date, bar.time].join('_')
  const known = finished.get(key)
  if (known) return { record: known, bar }

  const asked = { en_prod_code, candle_period, date: bar.date, min_time: bar.time ?? 0 }
  const { data } = await zuf.api.fin.quote.getStockChipData(asked)
  const record = (data as { qplus_stock_chip?: StockChipRecord[] }).qplus_stock_chip?.[0]
  if (!record) return undefined
  record.price_vol_grp = recordsIn(record.price_vol_grp)
  record.chip_grp = recordsIn(record.chip_grp)
  if (isFinished(bar, now)) finished.set(key, record)
  if (finished.size > KEPT) finished.delete(finished.keys().next().value!)
  return { record, bar }
}
