/*
 * Holds the ticks, the recorded days and the quote of one market against each other: volumes,
 * sides, money and open interest must agree whichever way they are read. Ticks come through dayOf,
 * recorded days through recorded, and the quote through at.read, which tells the state at the
 * market's clock. Figures to be compared must therefore be read before the clock moves on. Each
 * test builds a market of its own, as many of them move the clock or set a price.
 */
import { expect, test } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { getTurnoverDirection } from '@/dictionaries/format/tradeDirection'
import { keyOf } from '../market/security'
import { stoppedMarket } from '../testing/market'
import { pageOfTicks, ticks } from './ticks'
import { pastSnapshots } from './extras/playback'

const SHARE = '600000.XSHG'
const sum = (values: number[]) => values.reduce((all, value) => all + value, 0)

function dayOf(at: ReturnType<typeof stoppedMarket>, key: string) {
  // A row begins with its time, which is not among the fields asked for; these follow in the order
  // named here.
  const fields = 'business_amount,business_direction'
  const rows = ticks(at.source, { prod_code: key, fields }, pageOfTicks)[key] as number[][]
  return rows.map(([time = 0, volume = 0, side]) => ({ time, volume, side }))
}

test('the sides of the ticks add up to the inner and outer volume, also after a price was set', () => {
  const at = stoppedMarket({ date: 20261225 })
  const check = () => {
    // The side picks from the list: 0 bought nothing, 1 bought all, and 2 is shared between both
    // sides, with the bought half rounded up to a whole hundred. Of 300 shares, 200 count as
    // bought and 100 as sold.
    const bought = dayOf(at, SHARE).map(
      ({ volume, side }) => [0, volume, Math.ceil(volume / 200) * 100][side!]!,
    )
    expect(sum(bought)).toBe(at.read(SHARE, 'business_amount_out'))
    expect(sum(dayOf(at, SHARE).map(({ volume }) => volume)) - sum(bought)).toBe(
      at.read(SHARE, 'business_amount_in'),
    )
  }
  check()
  at.setPrice(SHARE, Number((at.read(SHARE) * 1.02).toFixed(2)))
  check()
  // The steps add up: first 7 minutes ahead, then 20 back, which ends 13 minutes before the start.
  // The sums must hold when time runs backwards, too.
  for (const minutes of [7, -20]) {
    at.market.clock.set(at.market.clock.now() + minutes * 60_000)
    check()
  }
  const day = dayOf(at, SHARE)
  // Only the deal that opens the day belongs to neither side.
  expect(day.filter(({ side }) => side === 2)).toEqual([day[0]])
  expect(new Set(day.map(({ time }) => time)).size).toBeLessThan(day.length)
})

test.each(['600519.XSHG', 'AU888.XSGE'])(
  'a trade of %s took the side that the books around it tell',
  (key) => {
    const at = stoppedMarket({ date: 20261225 })
    const look = () => {
      const fields = ['last_px', 'bid_price1', 'offer_price1', 'business_amount'] as const
      return fields.map((field) => at.read(key, field)) as [number, number, number, number]
    }
    // The direction is told from the books before and after a trade, so each beat keeps its look
    // for the next one.
    let before = look()
    const told: number[] = []
    const latest = dayOf(at, key).at(-1)!.time
    for (let beat = 0; beat < 100; beat++) {
      at.market.clock.set(at.market.clock.now() + 3000)
      const [last, bid, offer, volume] = look()
      // A beat without new volume had no trade and gets no entry, so that the entries line up with
      // the ticks.
      if (volume > before[3])
        told.push(getTurnoverDirection(last, before[1], before[2], bid, offer))
      before = [last, bid, offer, volume]
    }
    // Two trades of one second are one step of the quote.
    const trades = dayOf(at, key).filter(({ time }) => time > latest)
    // Keeps the first tick of each second. The very first has no predecessor, so its time is
    // compared with undefined and it stays.
    const sides = trades
      .filter(({ time }, i) => time !== trades[i - 1]?.time)
      .map((one) => one.side)
    // Needed beside the next check, which runs over the sides alone and would not notice surplus
    // entries in the other list.
    expect(sides).toHaveLength(told.length)
    // A tick of side 2 is compared with itself and so passes; the others must match what the books
    // told.
    expect(sides.map((side, i) => (side === 2 ? 2 : told[i]))).toEqual(sides)
  },
)

test('a share deals no more from 14:57 on, until one deal at the close that sectors and indices end with, too', () => {
  const at = stoppedMarket({ date: 20261225, clock: '15:01' })
  for (const key of [SHARE, '000001.XSHE', '801080.XBHS', '000300.XSHG']) {
    // The remainder is the time of day: 20261225150000 leaves 150000. Deals up to 14:57:03 are let
    // through.
    const late = dayOf(at, key).filter(({ time }) => time % 1_000_000 > 145_703)
    expect(late, key).toEqual([{ time: 20261225150000, volume: expect.any(Number), side: 2 }])
  }
  const price = at.read(SHARE)
  // Back to 14:59, within the closing auction: the final deal is not yet in the volume, nor its
  // price in the quote.
  at.market.clock.set(at.market.clock.now() - 2 * 60_000)
  expect(at.read(SHARE, 'business_amount')).toBe(sum(dayOf(at, SHARE).map((one) => one.volume)))
  expect(at.read(SHARE)).not.toBe(price)
  // The book tells what would be dealt until the auction ends.
  expect(at.read(SHARE, 'bid_qty1')).toBeGreaterThan(0)
  expect(at.read(SHARE, 'bid_qty2')).toBe(0)
  // An auction has one price for both sides, so both groups are the same text.
  expect(at.read(SHARE, 'offer_grp')).toBe(at.read(SHARE, 'bid_grp'))
})

test.each(['15:12', '16:00'])('at %s the ticks hold what was traded after the close', (clock) => {
  const at = stoppedMarket({ date: 20261225, clock })
  const key = '688981.XSHG'
  const late = dayOf(at, key).filter(({ time }) => time % 1_000_000 >= 150_500)
  // Without this, a day with no late trades would pass the next check as 0 equal to 0.
  expect(at.read(key, 'business_amount_am')).toBeGreaterThan(0)
  expect(sum(late.map(({ volume }) => volume))).toBe(at.read(key, 'business_amount_am'))
})

test.each([
  ['in the day', '10:30', 'XSHE.ESA.M', 'business_amount'],
  ['after the close', '15:07', 'XSHE.ESA.GEM', 'business_amount_am'],
])('%s no trade is without a deal, however small it is', (_, clock, list, field) => {
  const at = stoppedMarket({ date: 20261225, clock })
  const shares = at.market.universe.ofMarket(list).slice(0, 9).map(keyOf)
  expect(shares).toHaveLength(9)
  const totals = () =>
    shares.map((key) => [at.read(key, field), at.read(key, 'business_count')] as const)
  let before = totals()
  for (let beat = 0; beat < 40; beat++) {
    at.market.clock.set(at.market.clock.now() + 3000)
    const now = totals()
    // Deals must rise exactly when the volume does, so a deal without volume fails as well as
    // volume without a deal.
    now.forEach(([volume, deals], i) =>
      expect(deals > before[i]![1], shares[i]).toBe(volume > before[i]![0]),
    )
    before = now
  }
})

test('after the close, all orders are for its price', () => {
  const at = stoppedMarket({ date: 20261225, clock: '15:12' })
  const key = '300750.XSHE'
  const [bid = [], offer = []] = ['bid_grp', 'offer_grp'].map((side) =>
    at.read<string>(key, side).split(',').map(Number),
  )
  expect([bid[0], offer[0]]).toEqual(Array(2).fill(at.read(key)))
  // A group's text begins with price and amount. With all orders at one price, the first level's
  // amounts make the whole difference.
  expect(at.read(key, 'entrust_diff')).toBe(bid[1]! - offer[1]!)
})

test('the ticks of a future tell its open interest, which ends as the quote has it', () => {
  const at = stoppedMarket({ date: 20261225, clock: '11:00' })
  const key = 'CU888.XSGE'
  const rows = ticks(at.source, { prod_code: key, fields: 'amount' }, pageOfTicks)[
    key
  ] as number[][]
  const held = rows.map(([, amount]) => amount!)
  expect(held.at(-1)).toBe(at.read(key, 'amount'))
  expect(new Set(held).size).toBeGreaterThan(50)
})

/**
 * Turns each row into a record by field name, with the numbers left in the units of the recording.
 * A day without a record gives an empty list.
 */
function recorded(at: ReturnType<typeof stoppedMarket>, date: number, en_prod_code = SHARE) {
  const { data } = pastSnapshots(at.source, { en_prod_code, date }) as { data: object }
  const { fields, ...rows } = data as { fields: string[] }
  return Object.values<number[]>(rows).map((row) =>
    Object.fromEntries(fields.map((name, i) => [name, row[i]!])),
  )
}

test('a recorded day ends as its quote did; holidays and days to come have no record', () => {
  const at = stoppedMarket({ date: 20261224, clock: '16:00' })
  // Recorded values are whole numbers, the quote's times these factors: 12.34 is kept as 1234.
  // Rounding is needed because 1.15 * 100 falls just short of 115.
  const scales = {
    100: 'last_px wavg_px up_px down_px vol_ratio ttm_pe_rate dyn_pb_rate turnover_ratio entrust_rate',
    1: 'business_amount business_count business_amount_in business_amount_out',
  }
  const closing = Object.entries(scales).flatMap(([scale, names]) =>
    names.split(' ').map((name) => [name, Math.round(at.read(SHARE, name) * Number(scale))]),
  )
  // Moves on to noon of the next day, so the closing figures had to be read above, while the quote
  // still told the day that is compared.
  at.market.clock.set(at.market.clock.now() + 20 * 3_600_000)
  expect(recorded(at, 20261224).at(-1)).toMatchObject(Object.fromEntries(closing))
  expect(recorded(at, 20261220)).toEqual([])
  expect(recorded(at, 20261228)).toEqual([])
})

test("a fund's recorded day tells at each trade what it was worth, as its quote did", () => {
  const [at, fund] = [stoppedMarket({ date: 20261224, clock: '16:00' }), '510300.XSHG']
  const day = recorded(at, 20261224, fund).filter(({ iopv }) => iopv !== NO_VALUE)
  expect(day.at(-1)!.iopv).toBe(at.read(fund, 'iopv'))
  // The recorded price is in thousandths, the worth is not: 4008 against 4.000 gives a premium of
  // 0.002.
  const premiums = day.map(({ last_px, iopv }) => last_px! / 1000 / iopv! - 1)
  expect(Math.max(...premiums)).toBeGreaterThan(0)
  expect(Math.min(...premiums)).toBeLessThan(0)
  expect(Math.max(...premiums.map(Math.abs))).toBeLessThan(0.003)
})

test('the trades of a day cost its turnover to the yuan, where each costs half ones', () => {
  const at = stoppedMarket({ date: 20261225 })
  const key = 'M2705-C-3000.XDCE-O'
  const asked = { prod_code: key, fields: 'business_balance' }
  // The whole day is passed through instead of a page, as the sum needs every trade. Rounding each
  // half yuan up by itself would be 5 too much after ten trades, beyond the limit below.
  const rows = ticks(at.source, asked, (all) => all)[key] as number[][]
  const money = sum(rows.map(([, each = 0]) => each))
  expect(Math.abs(money - at.read(key, 'business_balance'))).toBeLessThan(2)
})
