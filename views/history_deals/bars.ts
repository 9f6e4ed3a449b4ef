import { isGiven } from '@/dictionaries/market/values'

/** One period of a series. A price that there is not is NaN. */
export interface Bar {
  /** YYYYMMDD, or YYYYMMDDHHMM at the end of some minutes. */
  time: number
  /** The date under which its server knows a minute of a night, where that is not the calendar's. */
  servedDate?: number
  /** What the bar's change is counted from. */
  base: number
  open: number
  high: number
  low: number
  close: number
  volume?: number
  balance?: number
  /** Per cent. */
  turnover?: number
  settlement?: number
  /** The change of a fund as it reports it: a payout is no loss. */
  change?: number
  rate?: number
}

/** The bars of one time: of a security's series, or of its two. */
export type BarRow = readonly (Bar | undefined)[]

export const dateOf = ({ time }: Bar) => Number(String(time).slice(0, 8))

export function readBar(row: readonly number[]): Bar {
  const [time = 0, base = NaN, open = NaN, high = NaN, low = NaN, close = NaN, ...rest] = row
  const [volume, balance, turnover, , settlement] = rest
  // The server counts turnover in hundredths of a per cent.
  const percent = turnover === undefined ? undefined : turnover / 100
  return { time, base, open, high, low, close, volume, balance, turnover: percent, settlement }
}

export const readNetValues = (rows: readonly Record<string, unknown>[]): Bar[] =>
  rows
    .filter(({ pdgr, change, changepct }) => [pdgr, change, changepct].some(isGiven))
    .map(({ infodate, pdgr, change, changepct }) => {
      const value = isGiven(pdgr) ? Number(pdgr) : NaN
      return {
        time: Number(String(infodate).slice(0, 10).replaceAll('-', '')),
        base: value,
        open: value,
        high: value,
        low: value,
        close: value,
        change: Number(change ?? 0),
        rate: Number(changepct ?? 0),
      }
    })
