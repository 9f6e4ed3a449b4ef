// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref, shallowRef } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { useQuotesStore } from '@/app_shell/store/quotes'
import { toLiveRow } from '../../shared/quoteWriter'
import { pageFrom, turnWheel } from './listMoves'
import { figuresOf } from './useListLines'
import { useListSelection } from './useListSelection'
import { useListTabs } from './useListTabs'
import type { ListWindow } from './useListWindow'

// Vitest moves this call above the imports, so the modules imported above already receive the
// fake.
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: { fin: { cache: { getMarketSummary: () => undefined } } },
    channel: { publish() {} },
  }),
}))

const share = (prod_code: string) => ({ prod_code, finance_mic: 'XSHG', hq_type_code: 'ESA.M' })

// With ten rows in sight, a cursor at 3 first goes to the edge at 9, and only from there a page
// on. From 15 the next page would begin at 25, but 30 rows allow no start beyond 20, so 20 and 29
// result. Once at the end, the key goes round to row 0 and selects that row, not the edge of its
// window. Four rows fit into the window, so only the selection moves.
it.each([
  // Rows, first in sight, cursor, key; then first in sight and selected.
  [30, 0, 3, 'down', 0, 9],
  [30, 0, 9, 'down', 10, 19],
  [30, 15, 24, 'down', 20, 29],
  [30, 20, 29, 'down', 0, 0],
  [30, 15, 20, 'up', 15, 15],
  [30, 5, 5, 'up', 0, 0],
  [30, 0, 0, 'up', 20, 20],
  [4, 0, 3, 'down', 0, 3],
] as const)('of %i rows from %i, at %i, a page %s', (total, top, cursor, key, first, selected) => {
  expect(pageFrom({ first: top, count: 10, total }, cursor, key)).toEqual({ first, selected })
})

it('turns the wheel by three rows, and round the ends', () => {
  const from = (direction: 'up' | 'down') =>
    [0, 2, 19, 20].map((first) => turnWheel({ first, count: 10, total: 30 }, direction))
  // Down from 19 stops at 20, the last start that fills the window; only from 20 itself does it go
  // round to 0. Likewise 2 goes up to 0 first, and 0 goes round to 20.
  expect([from('down'), from('up')]).toEqual([
    [3, 5, 20, 0],
    [20, 0, 16, 17],
  ])
})

it.each([
  ['TRADE', 0.5, '10.50 +0.50 +5.00%'],
  ['TRADE', -0.5, '9.50 -0.50 -5.00%'],
  ['STOPT', 0.5, '-- -- --'],
])('writes a share in %s with a change of %f', (trade_status, px_change, expected) => {
  // The base is 10, so a change of 0.5 makes 10.50 and 5%. The halted share has the same figures,
  // which shows that its dashes come from the trade status.
  const values = { last_px: 10 + px_change, px_change, px_change_rate: 10 * px_change }
  const figures = figuresOf(toLiveRow({ ...share('600000'), ...values, trade_status }))
  expect(
    Object.values(figures)
      .map(({ text }) => text)
      .join(' '),
  ).toBe(expected)
})

it('shows the list from which the user came, as a watch list only if it is one', async () => {
  setActivePinia(createPinia())
  const [a, b] = [share('1'), share('2')]
  const watchLists = useOptionalsStore()
  watchLists.data = {
    default: { id: '1', name: '自选股', items: [] },
    own: { id: '2', name: '银行', items: [a] },
  }
  const tabs = useListTabs()
  async function receive(name: string | undefined, ...items: (typeof a)[]) {
    useQuotesStore().setMarketData({ name, items })
    await nextTick()
    return [
      tabs.tabName.value,
      tabs.groupName.value,
      tabs.received.value?.name,
      tabs.items.value.length,
    ]
  }
  // Name and items both match the watch list, so it is shown as that group and nothing counts as
  // received.
  expect(await receive('银行', a)).toEqual(['自选股', '银行', undefined, 1])
  // One security more than the watch list holds, and the same name gets a tab of its own.
  expect(await receive('银行', a, b)).toEqual(['银行', '银行', '银行', 2])
  expect(await receive('涨幅排名', b)).toEqual(['涨幅排名', '银行', '涨幅排名', 1])
  tabs.chooseGroup('own')
  delete watchLists.data.own
  // The chosen group is gone, so the default one with its 0 items takes over. A list without a
  // name leaves the one received before in place.
  expect(await receive(undefined, a)).toEqual(['自选股', '自选股', '涨幅排名', 0])
})

it('is stepped through from a security that was entered, but not in place of the list that led here', async () => {
  setActivePinia(createPinia())
  const common = useCommonStore()
  const list = ['1', '2', '3'].map(share)
  const market = ['2', '3', '4'].map(share)
  const current = shallowRef<ReturnType<typeof share> & { isWheel?: boolean }>(share('1'))
  // Just these two members stand in for the window, hence the cast below; useListSelection would
  // find any other one undefined.
  const sight = { first: ref(0), rowWindow: ref({ first: 0, count: 10, total: 3 }) }
  const scope = effectScope()
  scope.run(() =>
    useListSelection(
      () => list,
      () => current.value,
      sight as unknown as ListWindow,
    ),
  )
  async function goTo(security: typeof current.value) {
    // The market's list is put back before each move, so the result tells whether the selection
    // replaced it.
    common.updateCurrProductList(market)
    current.value = security
    await nextTick()
    return common.currProductList
  }
  // 2 is in both lists, but a security reached by the wheel keeps the list it was reached through.
  // 4 is not in the shown list, so that cannot take over; 3 is, and came without the wheel.
  expect(await goTo({ ...share('2'), isWheel: true })).toBe(market)
  expect(await goTo(share('4'))).toBe(market)
  expect(await goTo(share('3'))).toBe(list)
  scope.stop()
})

it('follows a click at once, but the arrows only where they stop', async () => {
  setActivePinia(createPinia())
  const common = useCommonStore()
  // The spy replaces the store's own action, so the test sees what would be shown without running
  // it.
  const shown = vi.spyOn(common, 'commitStockCodeKey').mockResolvedValue(undefined)
  const list = ['1', '2', '3', '4'].map(share)
  const sight = { first: ref(0), rowWindow: ref({ first: 0, count: 10, total: 4 }) }
  const scope = effectScope()
  const { pick, walk } = scope.run(() =>
    useListSelection(
      () => list,
      () => share('1'),
      sight as unknown as ListWindow,
    ),
  )!
  const codes = () => shown.mock.calls.map(([{ prod_code }]) => prod_code)
  pick(1)
  expect(codes()).toEqual(['2'])
  walk({ direction: 'down', isPage: false })
  walk({ direction: 'down', isPage: false })
  expect(codes()).toEqual(['2'])
  // Two steps from 2 end at 4, and 3 is never shown. Polling spares the test from knowing how long
  // the walk waits.
  await vi.waitFor(() => expect(codes()).toEqual(['2', '4']))
  scope.stop()
})
