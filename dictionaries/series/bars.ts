import { NO_VALUE } from '@/contract/security'

/** What servers call the figures of a bar, in the order in which they are asked for. */
export const barFields = {
  /** The close that the bar compares with. */
  yclose: 'preclose_px',
  open: 'open_px',
  high: 'high_px',
  low: 'low_px',
  close: 'close_px',
  /** The volume, as the server counts it. */
  vol: 'business_amount',
  amount: 'business_balance',
  /** The day, YYYYMMDD; in minutes of a server its time stands behind it. */
  date: 'min_time',
  /** The share of all shares that was traded, in hundredths of a percent. */
  turnover_ratio: 'turnover_ratio',
  /** Contracts that are open. */
  position: 'amount',
  settlement: 'settlement',
} as const

type Figures = { -readonly [name in keyof typeof barFields]: number }

/** A bar of a security, as pages keep it and hand it to a chart. */
export interface KlineBar extends Figures {
  /** The end of a bar within a day, HHMM; 0 for days and longer periods. */
  time: number
  /** The date under which its server knows a minute of a night, where that is not the calendar's. */
  servedDate?: number
  /** The change that a fund tells itself; a money-market fund, whose values are yields, tells the income of 10,000 shares. */
  px_change?: number
  increase?: number
  isYield?: boolean
}

/** Histories mark what they lack as quotes do; some have it divided as a price. */
export const isMissing = (figure: number) =>
  Number.isNaN(figure) || figure === NO_VALUE || figure === NO_VALUE / 1_000_000

/** The prices of a bar that has only one. */
export const flat = (price: number) => ({ open: price, high: price, low: price, close: price })
