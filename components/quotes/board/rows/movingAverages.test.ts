/*
 * Feeds made-up histories to the moving averages of a one-row board and checks what is written
 * into the row. Each push hands over a quote and lets the mocked request settle under fake timers,
 * so that retries run without real waiting.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, shallowRef } from 'vue'
import type { BoardRow } from '../params'

const getBarRows = vi.fn()
// The factory reads getBarRows, so the module under test is imported below, once that constant
// exists; a static import would run the factory too early.
vi.mock('@/market_data/history/bars', () => ({ getBarRows }))
const { useMovingAverages } = await import('./movingAverages')

/** The history of a rate, the oldest close first. */
const history = (...closes: number[]) =>
  getBarRows.mockResolvedValue(closes.map((close) => [0, close]))

beforeEach(() => {
  vi.useFakeTimers()
  getBarRows.mockReset()
})
afterEach(() => vi.useRealTimers())

/** A board with one row. */
function board(prod_code_all: string, hq_type_code: string) {
  const row = {} as BoardRow
  const rows = shallowRef([row])
  const changed = vi.fn()
  const follow = effectScope().run(() => useMovingAverages({ rows: () => rows.value, changed }))!
  async function push() {
    follow(row, { prod_code: '', prod_code_all, hq_type_code })
    await vi.advanceTimersByTimeAsync(0)
    return row
  }
  return { row, rows, changed, push }
}

// The five latest of 1 to 6 sum to 20 and give 4; all six sum to 21 and give 3.5. A seventh close
// makes these 25 / 5 and 28 / 7.
it('averages the latest closes, and all of them, anew with every fixing', async () => {
  const { push, changed } = board('R.MMCFES', 'MMCFES.CBR')
  history(1, 2, 3, 4, 5, 6)
  expect(await push()).toEqual({ five_day_mean_value: 4, four_month_mean_value: 3.5 })
  history(1, 2, 3, 4, 5, 6, 7)
  expect(await push()).toEqual({ five_day_mean_value: 5, four_month_mean_value: 4 })
  expect(changed).toHaveBeenCalledTimes(2)

  // Three closes are all there are, yet the name for exactly three wins over the one for all.
  history(3.5, 3.4, 3.3)
  const means = await board('L.MMCFES', 'MMCFES.CLRQ').push()
  expect(means).toEqual({ three_month_mean_value: expect.closeTo(3.4) })
})

// Taking a row out of sight aborts its request, so only the seen row gets the retried answer.
it('asks again for a history that failed, while its row is in sight', async () => {
  getBarRows.mockRejectedValue(new Error('no answer'))
  const [seen, gone] = [board('R.MMCFES', 'MMCFES.CBR'), board('R.MMCFES', 'MMCFES.CBR')]
  expect([await seen.push(), await gone.push()]).toEqual([{}, {}])
  gone.rows.value = []
  history(2)
  await vi.advanceTimersByTimeAsync(1_000)
  expect([seen.row, gone.row]).toEqual([{ four_month_mean_value: 2 }, {}])
})

it('asks for no history that no cell needs', async () => {
  await board('600000.XSHG', 'XSHG.ESA.M').push()
  expect(getBarRows).not.toHaveBeenCalled()
})
