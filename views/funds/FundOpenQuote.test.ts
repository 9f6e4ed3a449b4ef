// @vitest-environment happy-dom
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useCommonStore } from '@/app_shell/store/common'
import type { QuoteTableData } from '@/components/common/table/quoteTable'
import FundOpenQuote from './FundOpenQuote.vue'
import { cellOf } from './ranking'

/**
 * Hoisted so that the mock factories below can use it; the object itself serves as the mocked
 * request module.
 */
const calls = vi.hoisted(() => ({ queryPage: vi.fn(), log: vi.fn() }))
vi.mock('@/market_data/requests/dataBrowser', () => calls)
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { logger: { log: calls.log } } }) }))

/**
 * Makes three pages, of 200, 200 and 50 rows.
 */
const TOTAL = 450
const TEN_MINUTES = 600_000
/**
 * Written into the name of each row, so a test can tell rows loaded before a refresh from those
 * loaded after it.
 */
let edition: string

/**
 * Builds just the page asked for. Page 3 starts at row 400 and gets min(200, 450 - 400) = 50 rows.
 */
async function answer(_: string, { PlateCode }: { PlateCode: string }, { PageNo = 1 }) {
  const first = (PageNo - 1) * 200
  const rows = Array.from({ length: Math.min(200, TOTAL - first) }, (__, index) => ({
    secucode: String(first + index),
    name: `${PlateCode} ${edition}`,
    gilcode: `${first + index}.OF`,
  }))
  return { rows, total: TOTAL }
}

enableAutoUnmount(afterEach)
beforeEach(() => {
  // Has to precede mounting, so that the refresh timer runs on the fake clock.
  vi.useFakeTimers()
  setActivePinia(createPinia())
  useCommonStore().networkStatus = 'ONLINE'
  edition = 'old'
  // The reset also drops one-time answers that a test left unused, and the usual answer is then
  // set again.
  calls.queryPage.mockReset().mockImplementation(answer)
})
afterEach(() => void vi.useRealTimers())

/**
 * Mounts the board with a stubbed table. The tests act as the table by emitting its events, and
 * read the cells it is given.
 */
async function show() {
  const board = mount(FundOpenQuote, { global: { stubs: { QuoteTable: true } } })
  const table = board.getComponent({ name: 'QuoteTable' })
  async function tell(event: string, value: unknown) {
    ;(table.vm.$emit as (event: string, value: unknown) => void)(event, value)
    // Lets delayed reactions and the requests they start finish before the test goes on.
    await vi.advanceTimersByTimeAsync(100)
  }
  // Tells the board how many rows are in view, which together with the first index decides the
  // pages to load.
  await tell('changeRowNum', 26)
  return {
    board,
    tell,
    // Column 2 is the name, after the row number and the code.
    nameAt: (row: number) =>
      (table.props('quoteTable') as QuoteTableData).cells!.at(row, 2)!.content,
  }
}

const pagesAsked = () => calls.queryPage.mock.calls.map(([, , { PageNo }]) => PageNo)

// From row 190, 26 rows reach into page 2; from row 410 they lie on page 3. The refresh then asks
// for page 3 alone, and page 1, though loaded before, is asked for again when it comes back into
// sight.
it('loads only the pages in sight that it lacks, also the first one after a refresh further down', async () => {
  const { tell, nameAt } = await show()
  await tell('update:firstIndex', 190)
  await tell('update:firstIndex', 410)
  expect(pagesAsked()).toEqual([1, 2, 3])

  edition = 'new'
  await vi.advanceTimersByTimeAsync(TEN_MINUTES)
  await tell('update:firstIndex', 0)
  expect(pagesAsked().slice(3)).toEqual([3, 1])
  expect(nameAt(0)).toBe('1202 new')
})

// One refresh is rejected: the old rows stay and no failure is shown. The next one, ten minutes
// later, brings the new rows.
it('keeps its rows through a failed refresh, and refreshes again', async () => {
  const { board, nameAt } = await show()
  edition = 'new'
  calls.queryPage.mockRejectedValueOnce(new Error('down'))
  await vi.advanceTimersByTimeAsync(TEN_MINUTES)
  expect([nameAt(0), board.text()]).toEqual(['1202 old', expect.not.stringContaining('未能加载')])
  await vi.advanceTimersByTimeAsync(TEN_MINUTES)
  expect(nameAt(0)).toBe('1202 new')
})

it('keeps the sort for another type, and drops the late answer of the type before', async () => {
  const { board, tell, nameAt } = await show()
  // The promise below puts its resolver here, so the sorted request hangs until the test calls it.
  let arrive = () => {}
  const late = new Promise<void>((resolve) => (arrive = resolve))
  calls.queryPage.mockImplementationOnce((...asked: Parameters<typeof answer>) =>
    late.then(() => answer(...asked)),
  )
  await tell('sort', { index: 3, id: 'Networth', type: 'up' })
  // The sorted page has not come, so the rows of the old order are no longer shown.
  expect(nameAt(0)).toBe('--')
  // Changes the type while the sorted request still hangs. Its answer carries code 1202 and
  // arrives last, yet must not replace the rows of 1202012.
  await board.get('[title=其他]').trigger('click').then(flushPromises)
  arrive()
  await flushPromises()
  expect(nameAt(0)).toBe('1202012 old')
  expect(calls.queryPage.mock.lastCall![1].Sorts).toEqual([{ Field: 'Networth', Sort: 'asc' }])
})

// Going up from the first row wraps round to row 449, on page 3, which is not loaded yet. The
// reported list has the 50 rows of that page.
it('steps from the first row to the last, and reports that fund once its page has come', async () => {
  const { board, tell } = await show()
  await tell('recaptureData', { direction: 'up' })
  expect(board.emitted('changeSelectedStock')).toMatchObject([
    [
      { prod_code: '449', finance_mic: 'OF' },
      { name: '全部', items: { length: 50 } },
    ],
  ])
})

// Zero is a real figure and reads flat, while null has no figure. A net value takes its colour
// from the ratio, so 1.5 with a ratio of -0.2 is a decrease, and without a ratio it has no colour.
it.each([
  ['Ratio', { ratio: 0 }, { content: '0.00', class: 'flat' }],
  ['LastOneYear', { lastoneyear: null }, { content: '--' }],
  ['Networth', { networth: 1.5, ratio: -0.2 }, { content: '1.5000', class: 'decrease' }],
  ['Networth', { networth: 1.5 }, { content: '1.5000' }],
])('writes %s of %o', (id, figures, cell) => {
  expect(cellOf({ secucode: '', name: '', gilcode: '', ...figures }, 0, id)).toEqual(cell)
})
