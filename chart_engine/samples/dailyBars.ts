/*
 * Builds repeatable daily histories for tests. `dailyPacket` runs a seeded random walk over
 * weekdays and puts each day into a row; `olderPacket` makes a second history that ends the day
 * before a packet begins, and `tradeOn` folds one more trade into a row. With the same seed, count
 * and end the rows come out the same, so tests can name bars by index. Rows are plain arrays read
 * by position, which ties the functions to one column order.
 */
import type { KLineDataPacket, ServerValue } from '../types'
import { randomNumbers } from './random'

/**
 * The row built in `dailyPacket`, the price positions in `olderPacket` and the unpacking in
 * `tradeOn` follow this order, so a change here has to be made in all three.
 */
const FIELDS = [
  'min_time',
  'preclose_px',
  'open_px',
  'high_px',
  'low_px',
  'close_px',
  'business_amount',
  'business_balance',
  'amount',
  'time',
]

const DAY = 24 * 60 * 60 * 1000
/**
 * Months count from 0, so this is 28 June 2024, a Friday.
 */
const LAST_DAY = Date.UTC(2024, 5, 28)

const isWeekend = (time: number) => [0, 6].includes(new Date(time).getUTCDay())
const toDate = (time: number) => Number(new Date(time).toISOString().slice(0, 10).replace(/-/g, ''))
const round = (price: number) => Math.round(price * 100) / 100

/** The last `count` weekdays before an end, oldest first. */
function tradingDays(count: number, end: number): number[] {
  const days: number[] = []
  // The end itself counts when it is a weekday. Six days up to Friday 28 June are the 28th back to
  // the 24th, then the 21st.
  for (let time = end; days.length < count; time -= DAY) if (!isWeekend(time)) days.push(time)
  return days.reverse()
}

/** A share's history: the price wanders, with quiet and busy weeks. */
export function dailyPacket(count: number, seed = 7, end = LAST_DAY): KLineDataPacket {
  const random = randomNumbers(seed)
  let close = 20
  const data = tradingDays(count, end).map((time): ServerValue[] => {
    const before = close
    // The size of the day's moves, from 1% to 2.5%. It swells and fades slowly with the date, not
    // with the random numbers.
    const mood = 0.01 + 0.015 * Math.abs(Math.sin(time / DAY / 90))
    const open = round(before * (1 + (random() - 0.5) * mood))
    // Taking off 0.495 instead of 0.5 lets the price drift up slightly over a long history; the
    // floor of 2 keeps it from wandering towards zero.
    close = round(Math.max(2, open * (1 + (random() - 0.495) * 2 * mood)))
    const high = round(Math.max(open, close) * (1 + random() * mood))
    const low = round(Math.min(open, close) * (1 - random() * mood))
    const volume = Math.round(2e7 * mood * 60 * (0.5 + random()))
    return [toDate(time), before, open, high, low, close, volume, volume * close, null, 0]
  })
  return {
    data,
    fields: FIELDS,
    symbol: '600000.XSHG',
    name: '浦发银行',
    symbolTypeCode: 'ESA.M',
    stockCodeKey: { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: 'ESA.M' },
    count,
    px_precision: 2,
    pointerToShares: 100,
    showVolFrame: true,
    exrightsList: [
      [20230714, 0, 0, 0, 0.32],
      [20240617, 0, 0, 0, 0.321],
    ],
  }
}

/** The history before a packet's oldest row. */
export function olderPacket(packet: KLineDataPacket, count: number): KLineDataPacket {
  const date = String(packet.data![0]![0])
  // The date number 20240628 becomes "2024-06-28", which parses as midnight UTC, and one day less
  // keeps the two histories from sharing a date.
  const end = Date.parse(`${date.slice(0, 4)}-${date.slice(4, 6)}-${date.slice(6)}`) - DAY
  const older = dailyPacket(count, 5, end)
  // The two histories meet at one price.
  const scale = Number(packet.data![0]![1]) / Number(older.data!.at(-1)![5])
  // Previous close, open, high, low and close are scaled together, so each bar keeps its shape;
  // volume and turnover stay as they were.
  const prices = [1, 2, 3, 4, 5]
  const data = older.data!.map((row) =>
    row.map((value, i) => (prices.includes(i) ? round(Number(value) * scale) : value)),
  )
  return { ...older, data }
}

/** The newest row after one more trade. */
export function tradeOn(row: readonly ServerValue[], random: () => number): ServerValue[] {
  const [date, before, open, high, low, close, volume, balance, ...rest] = row as number[]
  // The price moves by at most two hundredths either way, and may stay where it is.
  const price = round(close! + Math.round((random() - 0.5) * 4) / 100)
  const traded = Math.round(1e5 * random())
  return [
    date!,
    before!,
    open!,
    Math.max(high!, price),
    Math.min(low!, price),
    price,
    volume! + traded,
    balance! + traded * price,
    ...rest,
  ]
}
