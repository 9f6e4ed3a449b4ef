import {
  NO_VALUE,
  type FieldValue,
  type SnapshotRecord,
  type StockCodeKey,
} from '@/contract/security'
import type { HistoryTable } from '@/contract/services/market'
import { findStockCategory, marketCodeOf } from '@/dictionaries/identity/category'
import { isMeasuredBySettlement } from '@/dictionaries/market/comparison'
import { IsFutures } from '@/dictionaries/market/keyTests'
import {
  IsCCICCCCI,
  IsCCICFFEX,
  IsCCICITICS,
  IsInterbankRepo,
} from '@/dictionaries/market/recordTests'
import { isPrice } from '@/dictionaries/market/values'

/** A bar as it is kept: prices as they are shown, volumes as the server counts them. */
export interface KlineBar {
  /** YYYYMMDD */
  date: number
  /** HHMM at its end; 0 for days and longer periods. */
  time: number
  preclose: number
  open: number
  high: number
  low: number
  close: number
  volume: number
  balance: number
  /** In hundredths of a percent. */
  turnover: number
  /** Contracts that are open. */
  interest: number
  settlement: number
  /** What a fund tells beside its value. Of a money-market fund that is a yield, and the change the income of 10,000 shares. */
  published?: { change: number; increase: number; isYield: boolean }
}

/** The columns of a chart's packets, in the order of `barRow`. */
export const BAR_FIELDS = [
  'min_time',
  'preclose_px',
  'open_px',
  'high_px',
  'low_px',
  'close_px',
  'business_amount',
  'business_balance',
  'turnover_ratio',
  'amount',
  'settlement',
  'time',
]

export const barRow = (bar: KlineBar): number[] => [
  bar.date,
  bar.preclose,
  bar.open,
  bar.high,
  bar.low,
  bar.close,
  bar.volume,
  bar.balance,
  bar.turnover,
  bar.interest,
  bar.settlement,
  bar.time,
]

/** Bars as a packet holds them. */
export function barTable(bars: readonly KlineBar[]) {
  const { published } = bars.at(-1) ?? {}
  if (!published) return { data: bars.map(barRow), fields: BAR_FIELDS }
  return {
    data: bars.map((bar) => [...barRow(bar), bar.published!.change, bar.published!.increase]),
    fields: [...BAR_FIELDS, 'px_change', 'increase'],
    isFundSevenProfit: published.isYield,
  }
}

/** YYYYMMDDHHMM */
export const stampOf = ({ date, time }: Pick<KlineBar, 'date' | 'time'>) => date * 10_000 + time

const isMissing = (price: number) =>
  Number.isNaN(price) || price === NO_VALUE || price === NO_VALUE / 1_000_000

/** Futures, their indices and options compare with the settlement of the day before, as their quotes do. */
export const comparesWithSettlement = (security: StockCodeKey) =>
  IsFutures(security) || isMeasuredBySettlement(findStockCategory(marketCodeOf(security)))

/**
 * What the newest day is measured by, where that is not the close before it: as its quote is, for a main contract may
 * have changed month since the day before.
 */
export function settlementBefore(
  bars: readonly { settlement?: number }[],
  security: StockCodeKey,
  date: number,
  { market_date, prev_settlement }: Partial<SnapshotRecord>,
): number | undefined {
  const settlement = bars.at(-2)?.settlement
  if (!settlement || isMissing(settlement) || !comparesWithSettlement(security)) return undefined
  return date === market_date && isPrice(prev_settlement) ? prev_settlement : settlement
}

export function compareNewestDay(
  bars: readonly KlineBar[],
  security: StockCodeKey,
  quote: Partial<SnapshotRecord>,
): void {
  const newest = bars.at(-1)
  if (newest)
    newest.preclose = settlementBefore(bars, security, newest.date, quote) ?? newest.preclose
}

/** Indices that are computed without volumes. */
export const hasNoVolume = (security: StockCodeKey) => IsCCICFFEX(security) || IsCCICCCCI(security)

const PRICES = ['open_px', 'high_px', 'low_px', 'close_px']

/** The bars of a reply, the oldest first. Its columns are found by their names. */
export function readBars(candle: HistoryTable, key: string, security: StockCodeKey): KlineBar[] {
  const rows = (candle[key] ?? []) as FieldValue[][]
  // A price that is not told is not 0.
  const columns = BAR_FIELDS.map(
    (name) => [candle.fields.indexOf(name), PRICES.includes(name) ? NaN : 0] as const,
  )
  const isRepo = IsInterbankRepo(security)
  const bars = rows
    .map((row) =>
      barOf(
        columns.map(([column, otherwise]) => Number(row[column] ?? otherwise)),
        security,
      ),
    )
    .filter(({ open, high, low, close }) => {
      const prices = [open, high, low, close]
      return !prices.some(isMissing) && !(isRepo && prices.every((price) => price === 0))
    })
  bars.forEach((bar, i) => {
    const before = bars[i - 1]
    if (before) bar.preclose = before.close
  })
  return bars
}

/** Times come behind their date: YYYYMMDDHHMM. */
function barOf(values: number[], security: StockCodeKey): KlineBar {
  const [stamp = 0, preclose = 0, open = 0, high = 0, low = 0, close = 0, ...rest] = values
  const [volume = 0, balance = 0, turnover = 0, interest = 0, settlement = 0] = rest
  const hasTime = stamp > 99_999_999
  const bar: KlineBar = {
    date: hasTime ? Math.floor(stamp / 10_000) : stamp,
    time: hasTime ? stamp % 10_000 : 0,
    preclose,
    open: Number.isNaN(open) ? close : open,
    high: Number.isNaN(high) ? close : high,
    low: Number.isNaN(low) ? close : low,
    close,
    volume,
    balance,
    turnover,
    interest,
    settlement,
  }
  if (IsCCICITICS(security)) bar.open = bar.high = bar.low = bar.close = settlement
  if (hasNoVolume(security)) bar.volume = bar.balance = 0
  return bar
}
