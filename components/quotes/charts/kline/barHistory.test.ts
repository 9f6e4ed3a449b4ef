/*
 * Tests how a loaded history is carried further back: reachBack pages until a given bar is
 * covered, and askHistory and askOlderBars agree on how a night is dated. The bar query and the
 * trading sessions are mocked, so each test sets what a page holds before it calls the code.
 */
import { expect, test, vi } from 'vitest'
import { getBars } from '@/market_data/history/bars'
import type { StockCodeKey } from '@/contract/security'
import type { KlineBar } from '@/dictionaries/series/bars'
import { samples } from '../samples'
import { askHistory, askOlderBars, reachBack, type BarHistory, type BarSubject } from './barHistory'

vi.mock('@/market_data/history/bars', () => ({ getBars: vi.fn<typeof getBars>() }))
const night = [
  { open_time: 2100, close_time: 100 },
  { open_time: 900, close_time: 1500 },
]
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { fin: { cache: { getTradeSectionGroup: () => Promise.resolve(night) } } } }),
}))

const all = Array.from({ length: 30 }, (_, i) => ({ date: 20260101 + i, time: 0 }) as KlineBar)
const subject = { security: {} as StockCodeKey, source: { key: 'X' }, period: 6 } as BarSubject

test.each([
  ['no place', undefined, 5],
  ['a bar that it has', all[27], 5],
  ['a bar two pages back', all[11], 25],
  ['a bar that nobody knows any more', { ...all[0]!, date: 20250101 }, 30],
])('a history that is to have %s', async (_name, bar, length) => {
  // A page has up to eleven bars and includes the bar it is asked before, which the filter on
  // stamps drops, so a full one adds ten: 5, 15, 25. Behind the oldest bar nothing is left, and
  // the empty page ends the loop at 30.
  vi.mocked(getBars).mockImplementation(async (_security, { date }) =>
    all.filter((each) => each.date <= Number(date)).slice(-11),
  )
  const history = { bars: all.slice(-5) } as BarHistory
  const { bars } = await reachBack(Promise.resolve(history), subject, bar)
  expect(bars).toEqual(all.slice(-length))
})

test('a night that is dated by its trading day stands on its evening, and is asked for by its own date', async () => {
  const bar = (date: number, time: number) => ({ date, time }) as KlineBar
  // dateNights changes the bars in place, so each call needs fresh ones.
  const served = () => [bar(20261224, 1500), bar(20261225, 2101), bar(20261225, 901)]
  vi.mocked(getBars).mockImplementation(async () => served())
  const future = { ...subject, security: samples.copper, period: 1 }
  const { bars } = await askHistory(future, {})
  expect(bars.map(({ date }) => date)).toEqual([20261224, 20261224, 20261225])
  await askOlderBars(future, bars[1]!)
  expect(getBars).toHaveBeenLastCalledWith(
    future.security,
    expect.objectContaining({ date: 20261225 }),
  )
})
