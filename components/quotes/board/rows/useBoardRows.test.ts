// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, ref, shallowRef } from 'vue'
import { connected, openPage, quoteServer } from '@/market_data/live/testSupport'
import type { BoardColumn, QuoteBoardParams } from '../params'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const share = { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }
const columns = [{ id: 'last_px' }, { id: 'preclose_px' }] as BoardColumn[]
/**
 * Long enough for the board to subscribe, and later for a received quote to reach its row.
 */
const settle = () => vi.advanceTimersByTimeAsync(300)

/** A board with one security, which is quoted once. */
async function openBoard(quote: object, category?: number) {
  // Every test gets a page of its own, and the board runs in an effect scope because its watchers
  // need one outside a component.
  const page = await openPage()
  page.initWebsocket({ wsServer: [quoteServer('ws://general')] })
  const { useBoardRows } = await import('./useBoardRows')
  const listed = shallowRef([share])
  const isActive = ref(true)
  const { rows } = effectScope().run(() =>
    useBoardRows({
      params: () => ({ category }) as QuoteBoardParams,
      listed: () => listed.value,
      columns: () => columns,
      externalDataField: () => [],
      active: () => isActive.value,
      changed: () => {},
    }),
  )!
  await settle()
  const record = { hq_type_code: 'XSHG.ESA.M', ...quote }
  // A snapshot names its fields once and lists each security's values in the same order, so both
  // arrays must come from the same record.
  const snapshot = { fields: Object.keys(record), '600000.XSHG': Object.values(record) }
  ;(await connected()).receive({ data: { snapshot } })
  await settle()
  return { listed, isActive, rows }
}

// Emptying the list drops the row, and the same share then returns as a new object. No second
// snapshot is sent, so the 10 has to come from what was received before.
it('fills a row that is made anew, although nothing trades', async () => {
  const { listed, rows } = await openBoard({ last_px: 10 })
  listed.value = []
  expect(rows.value).toEqual([])
  listed.value = [{ ...share }]
  await settle()
  expect(rows.value).toMatchObject([{ last_px: 10 }])
})

// The quote has no preclose_px, so category 5001 makes the writer use business_final_px, here 9.
it('takes the last deal of a bond index for its previous close', async () => {
  const { rows } = await openBoard({ last_px: 10, business_final_px: 9 }, 5001)
  expect(rows.value).toMatchObject([{ preclose_px: 9 }])
})

// The view is hidden for 2 seconds, then shown for 2.5 without any new quote, after which the kept
// figure must be marked.
it('tells a figure that nobody has confirmed from a known one, once the view is back', async () => {
  const { isActive, rows } = await openBoard({ last_px: 10 })
  expect(rows.value).toMatchObject([{ is_outdated: false }])
  isActive.value = false
  await vi.advanceTimersByTimeAsync(2_000)
  isActive.value = true
  await vi.advanceTimersByTimeAsync(2_500)
  expect(rows.value).toMatchObject([{ is_outdated: true }])
})
