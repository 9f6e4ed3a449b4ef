import type { MinuteDayPacket } from '@/chart_engine'
import type { KlineBar } from '@/dictionaries/series/bars'
import { barMinutes } from '@/dictionaries/time/periods'

type Figure = number | null | undefined

/** A point of any chart; a `TickRow` is one as it stands. */
export interface ExportRow extends Partial<
  Record<Exclude<keyof KlineBar, 'time' | 'isYield'>, Figure>
> {
  /** YYYYMMDD */
  date: number
  /** HHMM or HHMMSS; nothing of days and longer periods. */
  time?: string
  average?: Figure
  dealPrice?: Figure
  buyPrice?: Figure
  sellPrice?: Figure
  middlePrice?: Figure
}

export const rowsOfBars = (bars: readonly KlineBar[], period: number): ExportRow[] =>
  bars.map((bar) => ({
    ...bar,
    time: barMinutes[period] ? String(bar.time).padStart(4, '0') : undefined,
    // A day that is going on has no settlement yet.
    settlement: bar.settlement || undefined,
  }))

/** The packets come with the newest day first. */
export const rowsOfDays = (days: readonly MinuteDayPacket[]): ExportRow[] =>
  days.toReversed().flatMap(({ minute = [], date, yclose }) =>
    minute.map((entry) => ({
      date: Number(entry.date ?? date),
      time: String(entry.time),
      yclose: entry.YClose ?? yclose,
      close: entry.price,
      average: entry.avprice,
      vol: entry.vol,
      amount: entry.amount,
      position: entry.position,
    })),
  )
