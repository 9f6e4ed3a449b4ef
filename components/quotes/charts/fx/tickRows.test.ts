/*
 * Checks how answers for several lines become rows, which price they are compared with, and how a
 * loaded day joins one that quotes have extended. Only the server call is mocked; paging, joining
 * and the search for holes run as they are.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { NO_VALUE } from '@/contract/security'
import { quote, samples } from '../samples'

const getTickData = vi.fn()
vi.mock('@/market_data/history/fetches', () => ({ getTickData }))
/**
 * Imported only now, since loading it runs the mock's factory, which reads `getTickData`.
 */
const { loadRows, openDay } = await import('./tickRows')
const { globalReference } = await import('./globalReference')

/** Each line's answer, by its business type; a line without one fails. */
function answer(lines: Record<number, [stamp: number, price: number][]>) {
  getTickData.mockImplementation(({ prod_code, business_type }) =>
    lines[business_type]
      ? Promise.resolve({ tickData: { data: { tick: { [prod_code]: lines[business_type] } } } })
      : Promise.reject(new Error('no answer')),
  )
}
/**
 * Both lines share a key, so only the business type tells their answers apart.
 */
const sources = [
  { id: 'buyPrice', key: 'USDCNH', businessType: 2 },
  { id: 'sellPrice', key: 'USDCNH', businessType: 3 },
]
/**
 * A count makes this one request for each line, with no paging.
 */
const load = async () => (await loadRows(sources, { count: 2000 })).rows

beforeEach(() => void getTickData.mockReset())

test('lines meet at their moments, also over midnight', async () => {
  answer({
    2: [
      [20261224235958, 7.1],
      [20261225000001, 7.2],
      [20261225000001, 7.25],
    ],
    3: [
      [20261225000001, 7.3],
      [20261225000004, NO_VALUE],
    ],
  })
  // The first tick of a second wins, so 7.2 stays and 7.25 goes. The moment without a value makes
  // no row.
  expect(await load()).toEqual([
    { date: 20261224, time: '235958', buyPrice: 7.1 },
    { date: 20261225, time: '000001', buyPrice: 7.2, sellPrice: 7.3 },
  ])
})

test('ticks of one second may have a row each, and count as the server counts them', async () => {
  const second = 20261225100000
  answer({
    2: [
      [second, 7.1],
      [second, 7.2],
      [second + 1, NO_VALUE],
    ],
    3: [
      [second, 7.3],
      [second, 7.4],
    ],
  })
  // The buying line has three ticks, one without a value: that one counts in `tickCount` but gives
  // no row.
  expect(await loadRows(sources, { count: 3, everyTick: true })).toMatchObject({
    rows: [
      { buyPrice: 7.1, sellPrice: 7.3 },
      { buyPrice: 7.2, sellPrice: 7.4 },
    ],
    tickCount: 3,
  })
})

test('a line without an answer is left out; without any the load has failed', async () => {
  answer({ 3: [[20261225100000, 7.3]] })
  expect(await load()).toEqual([{ date: 20261225, time: '100000', sellPrice: 7.3 }])
  // Now both lines are refused, so the first refusal is thrown.
  answer({})
  await expect(load()).rejects.toThrow('no answer')
})

// With both sides shown, a missing buying close gives way to the selling close of 7.2, not to the
// buying open. The middle line takes the mean of both sides, each with its open where the close is
// missing: (7.15 + 7.2) / 2 = 7.175.
test.each<[shown: string[], buyClose: number, reference: number]>([
  [['buyPrice', 'sellPrice'], 7.1, 7.1],
  [['buyPrice', 'sellPrice'], 0, 7.2],
  [['sellPrice'], 7.1, 7.2],
  [['buyPrice'], 0, 7.15],
  [['middlePrice'], 7.1, 7.15],
  [['middlePrice'], 0, 7.175],
])('%j with a buying close of %s compares with %s', (shown, yclose, reference) => {
  const sides = { buy: { yclose, open: 7.15 }, sell: { yclose: 7.2, open: 7.3 } }
  expect(globalReference(shown, sides, 4)).toBeCloseTo(reference)
})

test('a day of more ticks than one answer holds is there from its first one on', async () => {
  const day = Array.from({ length: 14_000 }, (_, i) => [20261225000000 + i, i + 1])
  // Positions count back from the newest tick, so a tick added between two requests shifts the
  // second page by one.
  getTickData.mockImplementation(({ prod_code, start_pos, data_count }) => {
    const end = day.length - start_pos
    const tick = { [prod_code]: day.slice(Math.max(0, end - data_count), end) }
    // Trading goes on between the pages.
    day.push([20261225000000 + day.length, day.length + 1])
    return Promise.resolve({ tickData: { data: { tick } } })
  })
  // The first page holds ticks 4001 to 14000. The second brings 1 to 4001, and its last one is
  // dropped as known.
  const { rows } = await loadRows([sources[0]!])
  // Prices rise by one with each tick, so a lost or doubled tick would show here.
  expect(rows.map(({ buyPrice }) => buyPrice)).toEqual(Array.from(rows, (_, i) => i + 1))
  expect(rows).toHaveLength(14_000)
})

test('a hole before the first quote stays one until the history reaches over it', () => {
  const row = (time: string, date = 20261225) => ({ time, date, dealPrice: 7 })
  const [early, late] = [row('100000'), row('100500')]
  const opening = (data_timestamp: number) => ({
    security: samples.currency,
    sections: [{ open_time: 930, close_time: 2330 }],
    first: quote({ data_timestamp }),
    ids: ['dealPrice'],
  })
  const opened = openDay([early], undefined, opening(100_500_000))
  // Stands for the quote that is put into the rows after opening.
  opened.rows.push(late)
  const again = openDay([early], opened, opening(100_503_000))
  // 100503 is close to the told row at 100500, but the history alone still ends 300 seconds before
  // the old hole's end.
  expect([again.rows, again.gapEnd]).toEqual([[early, late], '100500'])
  // The history now ends 3 seconds before 100500, which closes the hole; the told row behind it is
  // kept.
  const whole = openDay([early, row('100457')], again, opening(100_506_000))
  expect([whole.rows.length, whole.gapEnd]).toEqual([3, undefined])
})
