// @vitest-environment happy-dom
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h, onMounted, reactive, type DefineComponent } from 'vue'
import type { SnapshotRecord, StockCodeKey } from '@/contract/security'
import type { LiveQuotesOptions } from '@/market_data/live/useLiveQuotes'
import { indexColumn, type CellSource, type LiveColumn } from './columns'
import LiveMatrix from './LiveMatrix.vue'
import LiveTable from './LiveTable.vue'

const world = vi.hoisted(() => ({
  codes: (): string[] => [],
  live: {} as LiveQuotesOptions<SnapshotRecord>,
  getReal: vi.fn(),
  open: vi.fn(),
  isRefused: { value: false },
}))
vi.mock('@/market_data/live/useLiveQuotes', () => ({
  useLiveQuotes(codes: () => string[], live: object) {
    Object.assign(world, { codes, live })
    return { isRefused: world.isRefused }
  },
}))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      fin: { quote: { getReal: world.getReal }, cache: { getMarketSummary: () => undefined } },
    },
  }),
}))
vi.mock('@/app_shell/utils/log', () => ({ log: vi.fn() }))
vi.mock('@/app_shell/jumps/jumps', () => ({ openView: world.open }))
vi.mock('@/components/common/useElementSize', () => ({
  useElementSize() {
    const size = reactive({ width: 0, height: 0 })
    onMounted(() => Object.assign(size, { width: 600, height: 26 * 6 }))
    return size
  },
}))

enableAutoUnmount(afterEach)
beforeEach(() => vi.resetAllMocks())

const security = (prod_code: string, hq_type_code = 'T') => ({
  prod_code,
  finance_mic: 'M',
  hq_type_code,
})
const rowsOf = (...codes: string[]) => codes.map((code) => security(code))
const columns: LiveColumn<StockCodeKey>[] = [
  indexColumn,
  { id: 'last_px', name: '最新', sort: true },
  { id: 'bid', name: '买价', field: 'last_px', code: ({ prod_code }) => `${prod_code}.Q.M` },
]

function push(prices: Record<string, number>) {
  const quotes = Object.values(prices).map((last_px) => ({ last_px }) as SnapshotRecord)
  world.live.onQuotes!(quotes, Object.keys(prices))
}

async function open(component: object, props: Record<string, unknown>) {
  const table = mount(component as DefineComponent<typeof props>, { props })
  await flushPromises()
  const cell = (row: number, column: number) =>
    table.findAll('.grid-row')[row]!.findAll('.grid-cell')[column]!
  return {
    table,
    cell,
    texts: () => table.findAll('.grid-cell').map((each) => each.text()),
    caption: (index: number) => table.findAll('[role=columnheader]')[index]!,
    press: (key: string) => table.find('[role=rowgroup]').trigger('keydown', { key }),
    told: () =>
      (table.emitted<[StockCodeKey?]>('changeSelectedStock') ?? []).map(([is]) => is?.prod_code),
  }
}

it('feeds a row from several codes, and keeps the figures with their rows in another order', async () => {
  const { table, texts } = await open(LiveTable, { rows: rowsOf('A', 'B'), columns })
  const codes = world.codes()
  push({ 'A.M': 1, 'B.Q.M': 2, 'C.M': 9 })
  await vi.waitFor(() => expect(texts()).toEqual(['1', '1.00', '--', '2', '--', '2.00']))
  await table.setProps({ rows: rowsOf('B', 'A') })
  expect(texts()).toEqual(['1', '--', '2.00', '2', '1.00', '--'])
  expect(world.codes()).toEqual(codes)
})

it('empties the rows whose quotes are out of date', async () => {
  const { texts } = await open(LiveTable, { rows: rowsOf('A', 'B'), columns })
  push({ 'A.M': 1, 'B.M': 2 })
  world.live.onForgotten!(['A.M'])
  await vi.waitFor(() => expect(texts()).toEqual(['1', '--', '--', '2', '2.00', '--']))
})

it('asks for an order, offers "恢复" while it holds, and reports both', async () => {
  const { table, caption } = await open(LiveTable, { rows: rowsOf('A'), columns, name: '回购' })
  for (const index of [0, 1, 1]) await caption(index).trigger('click')
  expect([caption(0).text(), caption(1).attributes('aria-sort')]).toEqual(['恢复', 'ascending'])
  await caption(0).trigger('click')
  expect([caption(0).text(), caption(1).attributes('aria-sort')]).toEqual(['', 'none'])
  expect(table.emitted('update:order')!.flat()).toEqual([
    { sort_field_name: 'last_px', sort_type: 1 },
    { sort_field_name: 'last_px', sort_type: 0 },
    undefined,
  ])
  expect(table.emitted('handleBuryPoint')![0]).toEqual([
    { eventName: 'sort', sort_mode: '逆排序', sort_field: '最新', tab_name: '回购' },
  ])
})

it.each([
  [{}, ['C', 'A', 'B'], 'B', '3'],
  [{}, ['D', 'E'], 'D', '1'],
  [{ alwaysSelectsFirst: true }, ['C', 'A', 'B'], 'C', '1'],
])('with %o, a click on B and the new list %j select %s', async (props, next, code, number) => {
  const given = { rows: rowsOf('A', 'B', 'C'), columns, ...props }
  const { table, cell, told } = await open(LiveTable, given)
  await cell(1, 1).trigger('click')
  expect(told()).toEqual(['A', 'B'])
  await table.setProps({ rows: [] })
  await table.setProps({ rows: rowsOf(...next) })
  expect(told().slice(2)).toEqual([code])
  expect(table.find('.grid-row.active .grid-cell').text()).toBe(number)
})

it.each([
  [{ state: 'ready' }, 'empty'],
  [{ state: 'loading' }, 'loading'],
  [{}, undefined],
  [{ state: 'ready', rows: rowsOf('A') }, undefined],
])('with %o tells why there are no rows: %s', async (props, told) => {
  const { table } = await open(LiveTable, { columns, ...props })
  const [shown] = table.findAll('[data-load-state]')
  expect(shown?.attributes('data-load-state')).toBe(told)
})

it('leads from the first row to the last one, and brings it into sight', async () => {
  const rows = rowsOf(...'ABCDEFGHIJ')
  const { table, press, told } = await open(LiveTable, { rows, columns, wraps: true })
  await press('ArrowUp')
  await flushPromises()
  expect(table.find('.grid-row.active .grid-cell').text()).toBe('10')
  await press('ArrowDown')
  expect(told()).toEqual(['A', 'J', 'A'])
})

it('selects nothing while another panel has the mark, and drops its highlight with the mark', async () => {
  const given = { rows: rowsOf('A', 'B'), columns, selected: false }
  const { table, cell, told } = await open(LiveTable, given)
  await table.setProps({ selected: true })
  await cell(1, 1).trigger('click')
  await table.setProps({ selected: false })
  expect([told(), table.find('.grid-row.active').exists()]).toEqual([['B'], false])
})

it('opens what a row stands for, with the list of those', async () => {
  const securityOf = ({ prod_code }: StockCodeKey) => security(`${prod_code}.T`)
  const given = { rows: rowsOf('A', 'B'), columns, name: '回购', securityOf }
  await (await open(LiveTable, given)).cell(1, 1).trigger('dblclick')
  const list = { name: '回购', items: rowsOf('A.T', 'B.T') }
  expect(world.open).toHaveBeenCalledWith('10100', { security: security('B.T'), list })
})

it('opens the row that a double-click began on, also when another has taken its place', async () => {
  const { table, cell } = await open(LiveTable, { rows: rowsOf('A', 'B'), columns })
  const click = async (detail: number) => {
    await cell(1, 1).trigger('mousedown', { detail })
    await cell(1, 1).trigger('click')
  }
  await click(1)
  await table.setProps({ rows: rowsOf('B', 'A') })
  await click(2)
  await cell(1, 1).trigger('dblclick')
  expect(world.open.mock.lastCall![1]).toMatchObject({ security: security('B') })
  expect(table.find('.active').text()).toMatch(/^1/)
})

it('stays scrolled when the same list comes again without a selection', async () => {
  const given = { rows: rowsOf(...'ABCDEFGHIJ'), columns, selected: false }
  const { table, cell } = await open(LiveTable, given)
  table.findComponent({ name: 'QuoteTable' }).vm.$emit('update:firstIndex', 4)
  await table.setProps({ rows: rowsOf(...'ABCDEFGHIJ') })
  expect(cell(0, 0).text()).toBe('5')
  await table.setProps({ rows: rowsOf(...'JIHGFEDCBA') })
  expect(cell(0, 0).text()).toBe('1')
})

it('computes a cell from a further code, and renders one from its row', async () => {
  const price = ({ quoteOf }: CellSource<StockCodeKey>) => quoteOf('X.M')?.last_px
  const { texts } = await open(LiveTable, {
    rows: rowsOf('A'),
    moreCodes: () => ['X.M'],
    columns: [
      { id: 'other', name: '他', value: price },
      {
        id: 'own',
        name: '己',
        render: (_: unknown, { column }: { column: StockCodeKey }) => h('a', column.prod_code),
      },
    ],
  })
  expect(world.codes()).toEqual(['A.M', 'X.M'])
  push({ 'X.M': 3 })
  await vi.waitFor(() => expect(texts()).toEqual(['3.00', 'A']))
})

const matrix = (titles: string, type = 'T') => ({
  rows: [...titles].map((title) => ({
    title,
    securities: [security(`${title}1`, type), security(`${title}2`, type)],
  })),
  columns: [{ name: '一' }, { name: '二' }],
})

it('selects one cell of a matrix by click and keys, never a title, and keeps it within a smaller one', async () => {
  const { table, cell, press, told, texts } = await open(LiveMatrix, matrix('ABC'))
  push({ 'B2.M': 5 })
  await vi.waitFor(() => expect(texts().slice(3, 6)).toEqual(['B', '--', '5.00']))
  await press('ArrowDown')
  await cell(1, 2).trigger('click')
  await cell(0, 0).trigger('click')
  await press('ArrowDown')
  await table.setProps(matrix('AB'))
  await flushPromises()
  expect(told()).toEqual(['A1', 'B1', 'B2', 'C2', 'B2'])
  expect(table.findAll('.active').map((each) => each.text())).toEqual(['5.00'])
})

it.each([
  ['table', LiveTable, { rows: rowsOf('A', 'B'), columns }, 'A'],
  ['matrix', LiveMatrix, matrix('AB'), 'A1'],
])('a %s tells its selection again when that is clicked', async (_, component, given, code) => {
  const { cell, told } = await open(component, given)
  await cell(0, 1).trigger('click')
  expect(told()).toEqual([code, code])
})

it('looks up the type of a security, and drops the answer when another cell was selected since', async () => {
  const answers: ((records: object) => void)[] = []
  world.getReal.mockImplementation(() => new Promise((resolve) => answers.push(resolve)))
  const { table, cell } = await open(LiveMatrix, matrix('A', ''))
  await cell(0, 2).trigger('click')
  for (const answer of answers.toReversed())
    answer({ any: { hq_type_code: 'M.X.Y', prod_name: '甲' } })
  await flushPromises()
  expect(table.emitted('changeSelectedStock')).toEqual([
    [{ ...security('A2', 'X.Y'), prod_name: '甲' }],
  ])
})

it.each([
  ['table', LiveTable, { rows: [security('A1'), security('B1', '')], columns }],
  [
    'matrix',
    LiveMatrix,
    { ...matrix('AB', ''), rows: [...matrix('A').rows, ...matrix('B', '').rows] },
  ],
])(
  'a %s whose lookup fails takes the former security back, and tells the new one with its first quote',
  async (_, component, given) => {
    world.getReal.mockResolvedValue({})
    const { table, press } = await open(component, given)
    const told = () => table.emitted('changeSelectedStock')!.map((event) => (event as unknown[])[0])
    await press('ArrowDown')
    await flushPromises()
    expect(told()).toEqual([security('A1'), undefined])
    const quote = { hq_type_code: 'M.X', prod_name: '乙' } as SnapshotRecord
    world.live.onQuotes!([quote], ['B1.M'])
    await vi.waitFor(() =>
      expect(told().slice(2)).toEqual([{ ...security('B1', 'X'), prod_name: '乙' }]),
    )
  },
)
