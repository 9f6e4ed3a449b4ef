import { expect, test, vi } from 'vitest'
import { getBars } from '@/market_data/history/bars'
import type { StockCodeKey } from '@/contract/security'
import type { KlineBar } from '@/dictionaries/series/bars'
import { reachBack, type BarHistory, type BarSubject } from './barHistory'

vi.mock('@/market_data/history/bars', () => ({ getBars: vi.fn<typeof getBars>() }))

const all = Array.from({ length: 30 }, (_, i) => ({ date: 20260101 + i, time: 0 }) as KlineBar)
const subject = { security: {} as StockCodeKey, source: { key: 'X' }, period: 6 } as BarSubject

test.each([
  ['no place', undefined, 5],
  ['a bar that it has', all[27], 5],
  ['a bar two pages back', all[11], 25],
  ['a bar that nobody knows any more', { ...all[0]!, date: 20250101 }, 30],
])('a history that is to have %s', async (_name, bar, length) => {
  vi.mocked(getBars).mockImplementation(async (_security, { date }) =>
    all.filter((each) => each.date <= Number(date)).slice(-11),
  )
  const history = { bars: all.slice(-5) } as BarHistory
  const { bars } = await reachBack(Promise.resolve(history), subject, bar)
  expect(bars).toEqual(all.slice(-length))
})
