// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { ListKind } from '@/components/quotes/board/params'
import QuoteBoardTable from '@/components/quotes/board/QuoteBoardTable.vue'
import { mergeDetails } from '@/market_data/caches/marketTables'
import { tableless, tablesCame } from '@/market_data/caches/waitForTables'
import { servers } from '@/market_data/silence'
import BoardPanel from './BoardPanel.vue'
import type { BoardDescription } from './description'
import * as members from './members'
import { ForeignExchangeRateIndex } from './rateBoards'

/**
 * Mock factories run before the module's own constants are set, so what they read at once has to
 * be hoisted with them.
 */
const plate = vi.hoisted(() => ({
  getBlockCodeByName: vi.fn(),
  getPlateInfoByName: vi.fn(),
  getPlateProductsByName: vi.fn(),
}))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: { fin: { plate }, logger: { log: vi.fn() } },
    channel: { subscribe: vi.fn(), unSubscribe: vi.fn() },
  }),
}))
const productsOfMarkets = vi.hoisted(() => vi.fn(async () => [{ prod_code: 'b' }]))
vi.mock('@/market_data/requests/members', () => ({ productsOfMarkets }))
vi.mock('@/components/quotes/board/QuoteBoardTable.vue', () => ({
  default: {
    props: ['params'],
    setup:
      (_: unknown, { slots }: { slots: { default(): never } }) =>
      () =>
        h('div', slots.default()),
  },
}))

/**
 * Mounts a board and waits for its first lookup. `params` is a function so that each call reads
 * the props of the moment, not those at mounting.
 */
async function show(board: BoardDescription, selected = false) {
  const panel = mount(BoardPanel, { props: { board, selected } })
  const table = panel.getComponent(QuoteBoardTable)
  await flushPromises()
  async function click(selector: string) {
    await panel.get(selector).trigger('click')
    await flushPromises()
  }
  return { panel, table, click, params: () => table.props('params') }
}

const a = { prod_code: 'a', secuid: 1 }
const b = { prod_code: 'b', secuid: 2 }

// The reset also drops answers queued with a "Once" that an earlier test left unused. The sector
// names `a` twice, so an expected `[a, b]` shows that repeats are taken out.
beforeEach(() => {
  setActivePinia(createPinia())
  plate.getBlockCodeByName.mockReset().mockResolvedValue(['BLOCK'])
  plate.getPlateProductsByName.mockResolvedValue([a, b, a])
})

// Three lookups overlap here. The second is held back until the third tab has its answer, and its
// late result must not replace the list of the tab now chosen.
it('never shows a list under the name of another tab', async () => {
  const { click, params } = await show(members.NorthBoard)
  expect(params()).toMatchObject({ name: '陆股通', blockCode: ['BLOCK'], category: 1022 })
  // The executor of a promise runs at once, so `answerLate` is the real resolver before the click.
  let answerLate = (_: string[]) => {}
  plate.getBlockCodeByName.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
  await click('[title=沪股通]')
  // While the answer is awaited the new name stands over an empty list, not over the rows of the
  // tab before.
  expect(params()).toMatchObject({ name: '沪股通', blockCode: [] })
  await click('[title=深股通]')
  answerLate(['LATE'])
  await flushPromises()
  expect(params()).toMatchObject({ name: '深股通', blockCode: ['BLOCK'] })
})

// Just the first call is rejected. The button in the message runs the same lookup again, which
// then gets the usual answer.
it('says that a lookup failed, and tries again', async () => {
  plate.getBlockCodeByName.mockRejectedValueOnce(new Error('down'))
  const { panel, click, params } = await show(members.NorthBoard)
  expect(panel.text()).toContain('列表未能加载')
  await click('.failed button')
  expect(params().blockCode).toEqual(['BLOCK'])
})

// Each case names the first tab of a board, what the servers tell of its sector, and the list that
// must follow. A block without a code falls back to the securities of the sector. A ranked block
// is passed as the bare text 'X', an ordinary one as the array ['X']. In the last case the market
// quotes just `b`, so `a` drops out.
it.each([
  ['two sectors', members.SouthBoard, {}, ListKind.Explicit, [a, b]],
  ['a sector with a block', members.FundFloorQuote, { blockcode: 'X' }, ListKind.Block, ['X']],
  ['a sector without one', members.FundFloorQuote, {}, ListKind.Explicit, [a, b]],
  [
    'a ranked block',
    members.HongKongClassifiedQuote,
    { blockcode: 'X', isAbleSort: true },
    ListKind.Block,
    'X',
  ],
  [
    'an unranked one',
    members.HongKongClassifiedQuote,
    { blockcode: 'X' },
    ListKind.Explicit,
    [a, b],
  ],
  ['what a market quotes of a sector', members.FundIndexQuote, {}, ListKind.Explicit, [b]],
])('lists %s', async (_, board, info: { blockcode?: string }, type, blockCode) => {
  // With no block code this answers `[undefined]`, which the lookup flattens to an empty list
  // before it falls back.
  plate.getBlockCodeByName.mockResolvedValue([info.blockcode])
  plate.getPlateInfoByName.mockResolvedValue([info])
  expect((await show(board)).params()).toMatchObject({ type, blockCode })
})

// The three numbers are the selected row after mounting, after the mark is taken away and after it
// is given. Thus 'ifMarked' with the mark gives 0, -1, -1: it selects once at the start and not
// again, while 'whenMarked' comes back to 0.
it.each([
  [undefined, true, [-1, -1, -1]],
  ['atStart', false, [0, 0, 0]],
  ['ifMarked', true, [0, -1, -1]],
  ['ifMarked', false, [-1, -1, -1]],
  ['whenMarked', true, [0, -1, 0]],
] as const)('highlights %s, marked at first: %s', async (highlight, selected, expected) => {
  const { panel, params } = await show({ ...members.NorthBoard, highlight }, selected)
  const rows = [params().selectedRowId]
  // Where the panel starts without the mark, the first step changes nothing and the second is the
  // first time it gets the mark.
  for (const isMarked of [false, true]) {
    await panel.setProps({ selected: isMarked })
    rows.push(params().selectedRowId)
  }
  expect(rows).toEqual(expected)
})

// This board has 'whenMarked', which would select row 0 as the mark arrives. The click came first,
// so row 1 has to survive it.
it('tells a clicked security with its list, and keeps its row when the mark follows', async () => {
  const { panel, table, params } = await show(members.InternationalFutureQuotes.LME!)
  table.vm.$emit('updateProductList', [a, b])
  table.vm.$emit('changeSelectedStock', { code: b, index: 1 })
  await panel.setProps({ selected: true })
  expect(panel.emitted('changeSelectedStock')).toEqual([[b, { name: 'LME', items: [a, b] }]])
  expect(params().selectedRowId).toBe(1)
})

// An event that carries undefined clears the screen's security, which is not the same as no event.
// The selection at the start comes without the mark and is kept quiet. Getting the mark, a
// selection under the mark and a click on a tab then send one event each, three in all.
it('leaves the screen without a security for an offer once it has the mark, or its tab is chosen', async () => {
  const tabs = members.NorthBoard.tabs.map((tab) => ({ ...tab, reportsNoSecurity: true }))
  const { panel, table, click } = await show({ tabs, highlight: 'atStart' })
  table.vm.$emit('changeSelectedStock', { code: a, index: 0 })
  expect(panel.emitted('changeSelectedStock')).toBeUndefined()
  await panel.setProps({ selected: true })
  table.vm.$emit('changeSelectedStock', { code: b, index: 1 })
  expect(panel.emitted('changeSelectedStock')).toEqual([[undefined], [undefined]])
  await panel.setProps({ selected: false })
  await click('[title=沪股通]')
  expect(panel.emitted('changeSelectedStock')).toHaveLength(3)
})

// One market has a table and the other is listed as tableless, so the first request names just
// FXCFES.RMBI and the list counts as short. Once the other is no longer tableless, the 'heard'
// event makes the board look again, now with both codes in the order of the dictionary.
it('lists markets without one that has no table, until that has come', async () => {
  mergeDetails({ FXCFES: { products: [] } })
  tableless.add('RDNQUSD')
  tablesCame('all')
  await show(ForeignExchangeRateIndex)
  expect(productsOfMarkets).toHaveBeenLastCalledWith(['FXCFES.RMBI'])
  tableless.delete('RDNQUSD')
  servers.dispatchEvent(new Event('heard'))
  await flushPromises()
  expect(productsOfMarkets).toHaveBeenLastCalledWith(['RDNQUSD', 'FXCFES.RMBI'])
})
