import type { StockCodeKey } from '@/contract/security'
import type { HistoryTable } from '@/contract/services/market'
import { keyOf } from '@/dictionaries/identity/securities'
import { hasNoVolume, IsCCICITICS } from '@/dictionaries/market/recordTests'
import { barFields, flat, type KlineBar } from '@/dictionaries/series/bars'
import { barsOf, rowsOf } from '@/dictionaries/series/rowsOf'
import { getKLineData, type KlineRequest } from './fetches'

const names = Object.keys(barFields) as (keyof typeof barFields)[]
const PRICES = ['open', 'high', 'low', 'close'] as const

/** What stands for a figure that is not told. A missing price is not 0. */
const untold = {
  ...Object.fromEntries([...names, 'time'].map((name) => [name, 0])),
  ...flat(NaN),
} as KlineBar

/** The bars of a reply, the oldest first. Its columns are found by their names. */
export function readBars(candle: HistoryTable, key: string, security: StockCodeKey): KlineBar[] {
  const columns = names.map((name) => [name, candle.fields.indexOf(barFields[name])] as const)
  const [isSettledOnly, isSilent] = [IsCCICITICS, hasNoVolume].map((test) => test(security))
  const bars: KlineBar[] = []
  for (const row of rowsOf(candle, key)) {
    const bar = { ...untold }
    for (const [name, column] of columns) bar[name] = row[column] ?? untold[name]
    // Times come behind their date: YYYYMMDDHHMM.
    if (bar.date > 99_999_999) {
      bar.time = bar.date % 10_000
      bar.date = Math.floor(bar.date / 10_000)
    }
    if (isSettledOnly) Object.assign(bar, flat(bar.settlement))
    if (isSilent) bar.vol = bar.amount = 0
    if (Number.isNaN(bar.close)) continue
    // Some ask for the close alone.
    for (const name of PRICES) if (Number.isNaN(bar[name])) bar[name] = bar.close
    bar.yclose = bars.at(-1)?.close ?? bar.yclose
    bars.push(bar)
  }
  return bars
}

type Request = Partial<KlineRequest> & Pick<KlineRequest, 'period'>

/** The bars of a security, the oldest first, as charts take them. Those without a price are left out. */
export async function getBars(security: StockCodeKey, request: Request): Promise<KlineBar[]> {
  const asked = { symbol: keyOf(security), ...request }
  return readBars((await getKLineData(asked)).data.candle, asked.symbol, security)
}

/** Bare bars, for who computes with a few figures: the date, then the fields asked for. */
export const getBarRows = async (request: KlineRequest) =>
  barsOf((await getKLineData(request)).data.candle, request.symbol)
