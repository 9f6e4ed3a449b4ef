import { zuf } from '@/app_shell/zuf'
import type { BoardRow } from '../params'

/** Which means a rate shows, by how many daily closes they are of; 0 stands for all that there are. */
interface Averages {
  closes: number
  means: Readonly<Record<number, string>>
}

const monthly: Averages = {
  closes: 12,
  means: { 3: 'three_month_mean_value', 0: 'twelve_month_mean_value' },
}
const daily: Averages = {
  closes: 120,
  means: {
    5: 'five_day_mean_value',
    10: 'ten_day_mean_value',
    20: 'twenty_day_mean_value',
    0: 'four_month_mean_value',
  },
}

/** Rates whose quotes do not carry their means. */
const averagesByType: Readonly<Partial<Record<string, Averages>>> = {
  'MMCFES.CLRQ': monthly,
  'MMCFES.CBR': daily,
  'MMCFES.CBRD': daily,
}

/** The means of closes, the latest close first, by the names of their fields. */
export function meansOf(closes: readonly number[], { means }: Averages) {
  const found: Record<string, number> = {}
  let sum = 0
  closes.forEach((close, place) => {
    sum += close
    const count = place + 1
    const name = means[count] ?? (count === closes.length ? means[0] : undefined)
    if (name) found[name] = sum / count
  })
  return found
}

const DAILY = 6

/** The latest closes of a rate, the last one first; none when its history cannot be had. */
async function readCloses(prod_code: string, data_count: number): Promise<number[]> {
  const request = { get_type: 'offset', candle_period: DAILY, candle_mode: 1, fields: 'close_px' }
  try {
    const { data } = await zuf.api.fin.quote.getKline({ ...request, prod_code, data_count })
    const place = data.candle.fields.indexOf('close_px')
    return ((data.candle[prod_code] ?? []) as number[][]).map((bar) => bar[place]!).reverse()
  } catch {
    return []
  }
}

/** Fills a row's means in from the history of its rate. Answers whether there are any. */
export async function addMovingAverages(row: BoardRow, key: string, type: string) {
  const averages = averagesByType[type]
  if (!averages) return false
  const closes = await readCloses(key, averages.closes)
  Object.assign(row, meansOf(closes, averages))
  return closes.length > 0
}
