// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import type { RightMenuItem } from '@/components/common/menu/rightMenuConfig'

const bank = { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }
const wine = { ...bank, prod_code: '600519' }
const pair = { prod_code: 'USDCNY.T', finance_mic: 'FXCFES', hq_type_code: 'FSRH' }
/**
 * The three lists decide what each security is offered. `wine` is in the default list alone, so it
 * gets 删除自选股 and no 从板块删除; `bank` is in 乙 alone, so it gets 加入自选股 and one list to be removed from.
 * The key `custom旧名` differs from the name 乙 on purpose: titles show the name, while store calls
 * must carry the key.
 */
const lists = {
  default: { name: '自选股', items: [wine] },
  custom甲: { name: '甲', items: [] },
  custom旧名: { name: '乙', items: [bank] },
}

const publish = vi.fn()
const report = vi.fn()
const showMessageBox = vi.fn()
const store = { addStock: vi.fn(async () => {}), removeStock: vi.fn(async () => {}) }
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ channel: { publish }, api: { platform: { publish }, logger: { log: vi.fn() } } }),
}))
vi.mock('@/app_shell/utils/lookups', () => ({ lookups: () => ({ watchLists: () => lists }) }))
vi.mock('@/app_shell/store/optionals', () => ({
  DEFAULT_KEY: 'default',
  useOptionalsStore: () => store,
}))
vi.mock('@/components/common/dialogs/boxes', () => ({ showMessageBox }))
/**
 * Loaded only here because the mock factories read `publish` and `showMessageBox`: a static import
 * would run them before these constants are initialised.
 */
const { securityMenuItem, securityMenuItems } = await import('./securityMenu')
const { useQuotesStore } = await import('@/app_shell/store/quotes')

const flatten = (items: RightMenuItem[]) =>
  items.flatMap((item) => [item, ...(item.children ?? [])])
const lines = (items: RightMenuItem[]) =>
  flatten(items)
    .map(({ id, title }) => `${id} ${title}`)
    .join()

/**
 * Builds the menu for `bank` with two securities selected, runs the line with this id and answers
 * the name it was recorded by. The callback reports before it runs the command, so the record is
 * there even while saving is pending.
 */
function choose(id: string) {
  const subject = { security: bank, selected: () => [bank, wine], report }
  const items = securityMenuItems([1, 2, 3, 4, 8], { ...subject, list: () => lists.default })
  const item = flatten(items).find((each) => each.id === id)!
  item.callback!(item, { name: '', menus: [] })
  return report.mock.lastCall![0].menu
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.clearAllMocks()
})

// Lines follow the order of the ids, and what does not apply drops out without a gap: 8, 3, 7, 1
// becomes 8, 7, 1 for `wine`. For `pair`, 5 is missing since the subject has no `move`.
it.each([
  [bank, [1, 2, 3], '1 加入自选股,2 加入板块股,2-1 新建板块,2-2 甲,2-3 乙,3 从板块删除,3-1 乙'],
  [wine, [8, 3, 7, 1], '8 所属板块 Ctrl+R,7 数据导出,1 删除自选股'],
  [pair, [4, 5, 8], '4 多股同列 Ctrl+M'],
])('offers for $prod_code what applies to it', (security, ids, expected) => {
  // The subject has no `exportData`, so 7 appears only through the host's own item.
  const own = { 7: { id: '7', title: '数据导出' } }
  expect(lines(securityMenuItems(ids, { security }, own))).toBe(expected)
})

it('numbers an item as its menu does', () => {
  expect(lines([securityMenuItem(3, { security: bank }, '7')!])).toBe('7 从板块删除,7-1 乙')
})

it('adds and removes all that is selected', () => {
  // 2-1 is the line for a new list, so the first watch list is 2-2.
  expect(['1', '2-2', '3-1'].map(choose)).toEqual(['加入自选股', '加入板块股-甲', '从板块删除-乙'])
  expect(store.addStock.mock.calls).toEqual(
    ['default', 'custom甲'].map((groupId) => [{ items: [bank, wine], groupId }]),
  )
  expect(store.removeStock).toHaveBeenCalledWith({ items: [bank, wine], groupId: 'custom旧名' })
})

it('moves and exports where the host can', () => {
  const host = { move: vi.fn(), exportData: vi.fn() }
  const items = securityMenuItems([5, 6, 7], { security: bank, ...host })
  expect(lines(items)).toBe('5 置于顶部,6 置于底部,7 数据导出,7-1 导出所有数据,7-2 导出屏幕数据')
  // The parent 7 has children but no callback, hence the optional call.
  for (const item of flatten(items)) item.callback?.(item, { name: '', menus: [] })
  expect(host.move.mock.calls.flat()).toEqual(['top', 'bottom'])
  expect(host.exportData.mock.calls.map(([{ isAll }]) => isAll)).toEqual([true, false])
})

it('says when a watch list was not saved', async () => {
  store.addStock.mockRejectedValueOnce(new Error('down'))
  choose('1')
  // The callback does not hand out its promise, so the message can only be waited for.
  await vi.waitFor(() => expect(showMessageBox).toHaveBeenCalledOnce())
})

it('leads to a new list, the securities side by side and the sectors', async () => {
  for (const id of ['2-1', '4', '8']) choose(id)
  await vi.waitFor(() => expect(publish).toHaveBeenCalledTimes(2))
  expect(useQuotesStore()).toMatchObject({
    showNewPlate: { newPlateShow: true, code: bank, items: [bank, wine] },
    multipleSharesData: { marketData: lists.default, quoteBoardSelectedStock: bank },
  })
  // 4 is chosen before 8, yet its tab is expected second, because it is published later than the
  // click.
  expect(publish.mock.calls).toEqual([
    ['quote/relatedPlate', { code: bank, eventName: 'open' }],
    ['vyr/main/tab/create', expect.objectContaining({ code: '10105' })],
  ])
})
