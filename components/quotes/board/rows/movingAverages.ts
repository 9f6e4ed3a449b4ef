import { onScopeDispose, watch } from 'vue'
import { keepTrying } from '@/components/common/load/keepTrying'
import type { SnapshotRecord } from '@/contract/security'
import { getBarRows } from '@/market_data/history/bars'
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
function meansOf(closes: readonly number[], { means }: Averages) {
  const found: Record<string, number> = {}
  let sum = 0
  closes.forEach((close, index) => {
    sum += close
    const count = index + 1
    const name = means[count] ?? (count === closes.length ? means[0] : undefined)
    if (name) found[name] = sum / count
  })
  return found
}

const DAILY = 6

/** The latest closes of a rate, the last one first. */
async function readCloses(symbol: string, count: number) {
  const rows = await getBarRows({ symbol, period: DAILY, mode: 1, count, fields: 'close_px' })
  return rows.map(([, close]) => close!).reverse()
}

export interface MovingAverageOptions {
  /** The rows in sight. */
  rows: () => readonly BoardRow[]
  changed: (rows: Iterable<BoardRow>) => void
}

/** Answers what fills a row's means in anew with each of its quotes: such rates are few, and fixed once a day. */
export function useMovingAverages({ rows, changed }: MovingAverageOptions) {
  const requests = new Map<BoardRow, AbortController>()

  function forget(row: BoardRow) {
    requests.get(row)?.abort()
    requests.delete(row)
  }
  watch(rows, (inSight) => requests.forEach((_, row) => inSight.includes(row) || forget(row)))
  onScopeDispose(() => requests.forEach((request) => request.abort()))

  async function fill(row: BoardRow, key: string, averages: Averages) {
    forget(row)
    const request = new AbortController()
    requests.set(row, request)
    // A failure is in the log already, and the former means stay.
    const closes = await keepTrying(
      () => readCloses(key, averages.closes),
      request.signal,
      () => {},
    )
    if (!closes?.length) return
    Object.assign(row, meansOf(closes, averages))
    changed([row])
  }

  return (row: BoardRow, { prod_code_all, hq_type_code }: SnapshotRecord) => {
    const averages = averagesByType[hq_type_code]
    if (averages) void fill(row, prod_code_all as string, averages)
  }
}
