// @vitest-environment happy-dom
import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { useQuotesStore } from '@/app_shell/store/quotes'
import type { StockCodeKey } from '@/contract/security'
import { type ScreenOptions, useScreen } from './useScreen'

const { publish, track } = vi.hoisted(() => ({ publish: vi.fn(), track: vi.fn() }))
// The channel gets a `publish` spy of its own, so that its messages are not counted among the
// opened views.
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { platform: { publish }, sa: { track } }, channel: { publish: vi.fn() } }),
}))

const share = { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }
/**
 * Differs from `share` in the code alone.
 */
const other = { ...share, prod_code: '600519' }
const list = { name: '银行', items: [share, other] }
/**
 * What the store holds after another list was compared, to tell it from the screen's own.
 */
const earlier = { marketData: { name: '白酒', items: [other] } }

function start(options: ScreenOptions<StockCodeKey> = {}) {
  const screen = useScreen(options)
  const root = document.createElement('div')
  root.addEventListener('keydown', screen.onKeydown)
  // A key of one character is sent with Ctrl, so `m` means Ctrl+M, while `F1` goes without.
  const press = (key: string) =>
    root.dispatchEvent(new KeyboardEvent('keydown', { key, ctrlKey: key.length === 1 }))
  return { ...screen, press }
}

/**
 * Opening a view may take some promises, so these are flushed first. Gives the codes of the views
 * in the order of opening.
 */
async function opened() {
  await flushPromises()
  return publish.mock.calls.map(([, { code }]) => code as string)
}

beforeEach(() => {
  vi.clearAllMocks()
  // A new store for each test, so that no compared list is left from an earlier one.
  setActivePinia(createPinia())
})

it('has one focus mark, which follows the keyboard', () => {
  const { panel } = start({ marked: 'left' })
  const marks = () => ['left', 'right'].map((name) => panel(name).selected)
  expect(marks()).toEqual([true, false])
  // `onFocus` is there only when the screen was given a `marked` panel, hence the `!`.
  panel('right').onFocus!()
  expect(marks()).toEqual([false, true])
  // Without a mark the property must be absent, not false, so that the panel is told nothing about
  // focus.
  expect(start().panel('left')).not.toHaveProperty('selected')
})

it('keeps its security through a record without a code, and drops it for a row that has none', async () => {
  const { select, selectedStock, press } = start()
  select(share)
  // An equal copy must not replace the first object: `toBe` below compares identity, and a new
  // object would wake whatever watches the selection.
  select({ ...share })
  select({ ...share, prod_code: '' })
  expect(selectedStock.value).toBe(share)
  select(undefined)
  // With the selection cleared, the key neither opens a view nor is reported.
  press('F1')
  expect([await opened(), track.mock.calls]).toEqual([[], []])
})

// Each row gives the options, the key, the views that open and the number of reports. A command
// that is switched off opens nothing but is still reported, whereas an ignored security gives no
// report either. Ctrl+M without a list shown before has nothing to open.
it.each<[string, ScreenOptions<StockCodeKey>, string, string[], number]>([
  ['a usual key', {}, 'F1', ['10104'], 1],
  ['a key that it does without', { without: ['distribution'] }, 'F2', [], 1],
  ['a security that takes no keys', { ignoresKeys: () => true }, 'F1', [], 0],
  ['Ctrl+M before any list was shown', {}, 'm', [], 1],
])('answers %s', async (_, options, key, views, reports) => {
  const { select, press } = start(options)
  select(share, list)
  press(key)
  expect(await opened()).toEqual(views)
  expect(track).toHaveBeenCalledTimes(reports)
})

// With false, Ctrl+M shows the list already in the store and leaves it as it was. With true, the
// selection's own list and security replace it first.
it.each([
  [false, earlier],
  [true, { marketData: list, quoteBoardSelectedStock: share }],
])('shows several securities, of its own list: %s', async (comparesOwnList, expected) => {
  useQuotesStore().setMultipleSharesData(earlier)
  const { select, press } = start({ comparesOwnList })
  select(share, list)
  press('m')
  expect(await opened()).toEqual(['10105'])
  expect(useQuotesStore().multipleSharesData).toEqual(expected)
})

it('hands the quote page the list of the selection', async () => {
  // Another list is prepared beforehand, so the test passes only if F5 replaces it.
  useQuotesStore().updatePrepareMarketData(earlier.marketData)
  const { select, press } = start()
  select(share, list)
  press('F5')
  // The list may arrive after the key press has returned, so this tries again for up to ten
  // seconds.
  await vi.waitFor(() => expect(useQuotesStore().marketData).toEqual(list), 10_000)
})

it('reports what happens in its panels under its prefix, and nothing without one', () => {
  const sorted = { eventName: 'sort', sort_field: '涨幅', second_tab_name: '规模指数' }
  // This screen has no prefix, so its event must not show up among the calls below.
  start().panel('left').onHandleBuryPoint(sorted)
  const screen = start({ prefix: 'qtzs', reported: () => ({ first_tab_name: '上证指数' }) })
  screen.panel('left').onHandleBuryPoint(sorted)
  // Prefix and event name are joined to `qtzs_sort`. The panel's own fields remain, and the
  // screen's `first_tab_name` is added.
  expect(track.mock.calls).toEqual([
    [{ ...sorted, eventName: 'qtzs_sort', first_tab_name: '上证指数' }],
  ])
})
