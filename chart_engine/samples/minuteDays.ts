/*
 * Makes repeatable data within a day from a seed: a packet of minutes with price, volume and
 * running average, and the list of a call auction. In both, each step starts from the price the
 * step before left behind, so items have to be made in order. The sums of volume and turnover also
 * run on from minute to minute, because the average price is their quotient.
 */
import { timeAfter, tradingDay, type TradeSection } from '@/dictionaries/time/sessions'
import type { CallAuctionItem, MinuteDayPacket, MinutePacketItem } from '../types'
import { randomNumbers } from './random'

interface DayOption {
  sections: readonly TradeSection[]
  /** Minutes that have passed; without it the day is over. */
  minutes?: number
  yclose?: number
  date?: number
  seed?: number
  /** The price reaches its limit in the morning and stays there. */
  limitUp?: boolean
  isTick?: boolean
}

/**
 * Clock times are numbers such as 930, which becomes "0930". The remainder brings times past
 * midnight back into the day: 2530 becomes "0130".
 */
const timeText = (time: number, digits: number) => String(time % 2400).padStart(digits, '0')

/** One trading day of a security: a price that wanders around its previous close. */
export function minuteDay(option: DayOption, more: Partial<MinuteDayPacket> = {}): MinuteDayPacket {
  const { sections, yclose = 10, date = 20240628, limitUp = false } = option
  const random = randomNumbers(option.seed ?? 3)
  const day = tradingDay(sections)
  // Ten percent above the previous close, in hundredths: 11 for a close of 10.
  const limit = Math.round(yclose * 110) / 100
  let price = yclose
  let volume = 0
  let balance = 0
  // One item more than the minutes passed, since item 0 stands at the opening; 0 minutes still
  // give one price.
  const minute = Array.from(
    { length: (option.minutes ?? day.minutes) + 1 },
    (_, i): MinutePacketItem => {
      // The drift of 0.22% outweighs the random part of at most 0.2%, so on the way to the limit
      // no step goes down.
      const drift = limitUp ? 0.0022 : 0
      const next = Math.min(limit, price * (1 + drift + (random() - 0.5) * 0.004))
      // `price` is still that of the minute before here. Once it has reached the limit it is held
      // there, while without `limitUp` it may fall back.
      price = limitUp && price >= limit ? limit : Math.round(next * 100) / 100
      // Trading is heaviest at the opening: the factor is 13 in the first item and 2 after 55
      // minutes.
      const vol = Math.round(40000 * random() * (1 + 60 / (i + 5)))
      volume += vol
      balance += vol * price
      return {
        time: timeText(timeAfter(day, i), 4),
        price,
        Close: price,
        YClose: yclose,
        vol,
        amount: vol * price,
        avprice: balance / volume,
        position: 100000 + Math.round(3000 * Math.sin(i / 40)) + i * 10,
      }
    },
  )
  // High and low come from the generated minutes; a `minute` passed in `more` replaces the list
  // but not these two.
  const prices = minute.map((item) => item.price!)
  return {
    symbol: '600000.XSHG',
    name: '浦发银行',
    symbolTypeCode: 'ESA.M',
    stockCodeKey: { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: 'ESA.M' },
    date,
    yclose,
    high: Math.max(...prices),
    low: Math.min(...prices),
    px_precision: 2,
    pointerToShares: 100,
    hasAvgPriceLine: true,
    minute,
    ...more,
  }
}

/** The seconds of a call auction: many without a trade, some missing. */
export function callAuction(price: number, seed = 5): CallAuctionItem[] {
  const random = randomNumbers(seed)
  const items: CallAuctionItem[] = []
  let expected = price * 1.01
  for (let second = 0; second < 600; second += 1 + Math.floor(random() * 3)) {
    // Second 125 gives "091705": two whole minutes after 0915, and five seconds.
    const time = `09${15 + Math.floor(second / 60)}${timeText(second % 60, 2)}`
    const volume = random() < 0.3 ? Math.round(50000 * random() * (1 + second / 200)) : 0
    const unmatched = Math.round((random() - 0.4) * 20000)
    // Each step closes 1% of the gap to the final price and adds some noise, so the auction begins
    // 1% too high and tends towards the price.
    expected += (price - expected) * 0.01 + (random() - 0.5) * 0.004 * price
    items.push([time, Math.round(expected * 100) / 100, volume, 0, unmatched])
  }
  return items
}
