import type { StockCodeKey } from '@/contract/security'
import { type TradingDay, tradingDay } from '@/dictionaries/time/sessions'
import { sectionsOf } from '../security'

const DAY = 86_400

/** The sections in which a security trades, in its own time. */
export const tradingDayOf = async (security: StockCodeKey): Promise<TradingDay> =>
  tradingDay(await sectionsOf(security))

/** HHMMSS as seconds since midnight. */
export const secondsOf = (time: number) =>
  Math.floor(time / 10_000) * 3600 + (Math.floor(time / 100) % 100) * 60 + (time % 100)

/** The seconds (of a time HHMMSS) since the trading day began, which may have been on the evening before. */
export function secondsInto({ spans }: TradingDay, time: number): number {
  const start = (spans[0]?.from ?? 0) * 60
  return (((secondsOf(time) - start) % DAY) + DAY) % DAY
}
