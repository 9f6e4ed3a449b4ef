/*
 * Turns live replies into bars, either one a minute or one a trade. Both ways carry a running last
 * price from entry to entry, so the entries must come in time order. `YClose` of a bar is
 * therefore the price just before it, and the previous day's price only until the first trade in
 * the reply.
 */
import { IsFutures } from '@/dictionaries/market/keyTests'
import type { PriceBar } from '../types/bars'
import { dropUnpriced, isPriced, setAllPrices } from './prices'

interface RealtimeMinute {
  price?: number | null
  open?: number | null
  high?: number | null
  low?: number | null
  vol?: number | null
  amount?: number | null
  date?: number
  time?: number
  position?: number | null
}

export interface MinuteRealtimeReply {
  stock?: {
    symbol: string
    /** YYYYMMDD. */
    date: number
    yclose?: number
    yclearing?: number
    minute: RealtimeMinute[]
  }[]
}

/** The minutes of one security; nothing when the reply does not have it. */
export function JsonDataToMinuteRealtimeData(
  reply: MinuteRealtimeReply,
  symbol: string,
): PriceBar[] | undefined {
  const stock = reply.stock?.find((entry) => entry.symbol === symbol)
  if (!stock) return undefined
  const isSettled = IsFutures(symbol.toUpperCase()) && isPriced(stock.yclearing)
  // Futures start from the previous settlement if there is one, everything else from the previous
  // close.
  let lastPrice = isSettled ? stock.yclearing : stock.yclose

  return stock.minute.map((item) => {
    const bar: PriceBar = {
      Date: item.date && item.date > 0 ? item.date : stock.date,
      Time: item.time,
      YClose: lastPrice,
      Open: item.open,
      High: item.high,
      Low: item.low,
      Close: item.price,
      Vol: item.vol,
      Amount: item.amount,
    }
    if (typeof item.position === 'number') bar.Position = item.position
    // Comes before `dropUnpriced`, which would turn a close of 0 into null instead of leaving the
    // line at the last price.
    if (!isPriced(bar.Close)) setAllPrices(bar, lastPrice)
    dropUnpriced(bar)
    // Moves on only after the bar is built, so that the bar itself still refers to the price
    // before it. With a previous close of 10 and prices 11, 0, 12, `YClose` is 10, 11, 11 and
    // `Close` is 11, 11, 12.
    if (isPriced(item.price) && item.price > 0) lastPrice = item.price
    return bar
  })
}

export interface TickDetailReply {
  symbol?: string
  name?: string
  date: number
  yclose?: number
  /** Time, price, volume, amount, flag. */
  detail?: ([time: number, price: number, volume: number, amount: number, flag: number] | null)[]
}

/** One bar a trade; a trade without a price is none. */
export function JsonDataToTickData({ date, yclose, detail = [] }: TickDetailReply): PriceBar[] {
  const ticks: PriceBar[] = []
  let lastPrice = yclose
  for (const tick of detail) {
    // Skips empty entries and prices that are missing, 0 or negative. They leave `lastPrice`
    // alone, so the next trade refers to the last one that counted.
    if (!tick || !(Number(tick[1]) > 0)) continue
    const [Time, price, Vol, Amount, Flag] = tick
    const bar: PriceBar = { Date: date, Time, YClose: lastPrice, Vol, Amount, Flag }
    setAllPrices(bar, price)
    ticks.push(bar)
    lastPrice = price
  }
  return ticks
}
