// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import type { RightMenuItem } from '@/components/common/menu/rightMenuConfig'

const publish = vi.fn()
const openRightMenus = vi.fn()
const excel = { getExcelPath: vi.fn(async (name) => `${name}.xlsx`), exportNormal: vi.fn() }
const cache = {
  // Answers with a product of the first market asked for, so the market that the last test finds
  // in the store is the one the table passed in.
  getProductList: ([market]: string[]) => [{ prod_code: '1', finance_mic: market }],
  getProdDetail: async (key: string) => ({ prod_name: `${key}的名称` }),
}
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { platform: { publish }, fin: { cache } }, channel: { publish: vi.fn() } }),
}))
vi.mock('@/app_shell/utils/lookups', () => ({ lookups: () => ({ watchLists: () => ({}) }) }))
vi.mock('@/components/common/directives/rightMenus', () => ({ openRightMenus }))
vi.mock('@/components/common/export/excelUtils', () => excel)
/**
 * Loaded only here, because the mock factories above read `publish`, `excel` and `cache` when
 * their modules are first imported. A static import would run them before those constants have
 * values.
 */
const { default: TModelTable } = await import('./TModelTable.vue')
const { useCommonStore } = await import('@/app_shell/store/common')
const { useQuotesStore } = await import('@/app_shell/store/quotes')

/**
 * Codes and body run in parallel, and the last cell of a row holds its index, so a test can read
 * from the text which row it sees. The height of 78 leaves room for three rows.
 */
function side(kind: string) {
  const codes = Array.from({ length: 30 }, (_, row) => ({
    prod_code: `${kind}${row}`,
    finance_mic: 'XSHO',
    hq_type_code: 'O.ETF',
  }))
  const header = ['代码', '最新'].map((name) => ({ name, id: name }))
  const body = codes.map((code, row) => [{ content: code }, { content: row }])
  return { codes, table: { header, body, bodyHeight: 78 } }
}

async function show() {
  const [calls, puts] = [side('C'), side('P')]
  const chain = mount(TModelTable, {
    props: {
      quoteTableLeft: calls.table,
      quoteTableRight: puts.table,
      leftCodes: calls.codes,
      rightCodes: puts.codes,
    },
  })
  await flushPromises()
  const [left, right] = chain.findAll('.side')
  // Takes the first match on either side: ".active" gives the index of the selected row,
  // ".grid-row" that of the topmost row in sight.
  const rows = (selector: string) =>
    [left!, right!].map((each) => each.find(`${selector} .grid-cell:last-child`).text())
  return { chain, left: left!, right: right!, rows }
}

// Clearing drops the recorded calls but keeps the implementations, which `getExcelPath` needs in
// every test.
beforeEach(() => {
  setActivePinia(createPinia())
  vi.clearAllMocks()
})

it('shows the same rows on both sides, each with its own selection', async () => {
  const { chain, right, rows } = await show()
  await right.findAll('.grid-row')[2]!.trigger('click')
  expect(rows('.active')).toEqual(['0', '2'])
  // P0 comes before the click: each side reports its first row once mounted.
  expect(chain.emitted('getRightSelectStock')!.flat()).toMatchObject([
    { prod_code: 'P0' },
    { prod_code: 'P2' },
  ])
  // New codes on the left alone also take the right side from row 2 back to row 0.
  await chain.setProps({ leftCodes: side('D').codes })
  expect(rows('.active')).toEqual(['0', '0'])
  // The keys go to the right side only, yet both scroll: row 5 is selected, and the window of
  // three covers rows 3 to 5.
  for (const key of ['PageDown', 'PageDown']) await right.find('.body').trigger('keydown', { key })
  expect(rows('.grid-row')).toEqual(['3', '3'])
  expect(chain.emitted('handleChange')!.at(-1)).toEqual([{ rowIndex: 5, choose: 'Right' }])
  expect(chain.emitted('getRightSelectStock')!.at(-1)).toMatchObject([{ prod_code: 'P5' }])
})

it("offers the clicked option's menu, and exports its side", async () => {
  const { chain, right } = await show()
  // Row 10 is now the topmost, so the first row drawn on the right is P10.
  await chain.setProps({ middleFirstIndex: 10 })
  await right.find('.grid-row').trigger('contextmenu')
  const items: RightMenuItem[] = openRightMenus.mock.lastCall![0].menus[0]
  expect(items.map(({ id }) => id)).toEqual(['1', '2', '4', '7'])
  for (const item of [items[1]!.children![0]!, ...items[3]!.children!])
    item.callback!(item, { name: '', menus: [] })
  await flushPromises()
  expect(chain.emitted('handleOperationMenu')).toMatchObject([
    [{ stock_code: 'P10.XSHO', tab_name: '新建板块', menu_name: '新建板块' }],
  ])
  // The whole export has 31 lines, the header and 30 options; the other has the header and rows 10
  // to 12.
  const [all, inSight] = excel.exportNormal.mock.calls
  expect(all![1]).toHaveLength(31)
  const rows = [10, 11, 12].map((row) => [`P${row}`, row])
  expect(inSight).toEqual(['认沽数据.xlsx', [['代码', '最新'], ...rows]])
})

it('shows the options of its side together by the key that the menu names', async () => {
  const { right } = await show()
  await right.findAll('.grid-row')[2]!.trigger('click')
  await right.find('.body').trigger('keydown', { key: 'm', ctrlKey: true })
  await vi.waitFor(() =>
    expect(useQuotesStore().multipleSharesData).toMatchObject({
      marketData: { name: '认沽数据', items: { length: 30 } },
      quoteBoardSelectedStock: { prod_code: 'P2' },
    }),
  )
})

it('opens an option by its name, among the others of its market', async () => {
  const { left } = await show()
  await left.findAll('.grid-row')[1]!.trigger('dblclick')
  // Flattening the calls finds the message whichever argument of `publish` carries it.
  await vi.waitFor(() =>
    expect(publish.mock.calls.flat()).toContainEqual(
      expect.objectContaining({ code: '10100', name: '行情-C1.XSHO的名称' }),
    ),
  )
  expect(useCommonStore()).toMatchObject({
    stockCodeKey: { prod_code: 'C1' },
    currProductList: [{ finance_mic: 'XSHO' }],
  })
})
