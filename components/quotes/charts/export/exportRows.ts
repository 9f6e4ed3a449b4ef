import type { MinuteDayPacket } from '@/chart_engine'
import { barMinutes } from '@/dictionaries/time/periods'
import type { KlineBar } from '../kline/bars'

type Figure = number | null | undefined

/** A point of any chart; a `TickRow` is one as it stands. Volumes are those of the server. */
export interface ExportRow {
  /** YYYYMMDD */
  date: number
  /** HHMM or HHMMSS; nothing of days and longer periods. */
  time?: string
  preclose?: Figure
  open?: Figure
  high?: Figure
  low?: Figure
  close?: Figure
  average?: Figure
  settlement?: Figure
  volume?: Figure
  balance?: Figure
  /** In hundredths of a percent. */
  turnover?: Figure
  interest?: Figure
  /** A fund tells its own change. */
  change?: Figure
  increase?: Figure
  dealPrice?: Figure
  buyPrice?: Figure
  sellPrice?: Figure
  middlePrice?: Figure
}

export const rowsOfBars = (bars: readonly KlineBar[], period: number): ExportRow[] =>
  bars.map((bar) => ({
    ...bar,
    ...bar.published,
    time: barMinutes[period] ? String(bar.time).padStart(4, '0') : undefined,
    // A day that is going on has none yet.
    settlement: bar.settlement || undefined,
  }))

/** The packets come with the newest day first. */
export const rowsOfDays = (days: readonly MinuteDayPacket[]): ExportRow[] =>
  days.toReversed().flatMap(({ minute = [], date, yclose }) =>
    minute.map((entry) => ({
      date: Number(entry.date ?? date),
      time: String(entry.time),
      preclose: entry.YClose ?? yclose,
      close: entry.price,
      average: entry.avprice,
      volume: entry.vol,
      balance: entry.amount,
      interest: entry.position,
    })),
  )
