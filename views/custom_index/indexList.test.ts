// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { TICK_DETAIL } from '@/app_shell/functions/functionCodes'
import { securityShownBy } from '@/app_shell/jumps/subjects'
import type { CustomIndex } from '@/app_shell/records/customIndexes'
import { useCommonStore } from '@/app_shell/store/common'
import { useShortcutKeyStore } from '@/app_shell/store/shortcutKey'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import { openMessageBox, showConfirmBox, showMessageBox } from '@/components/common/dialogs/boxes'
import { useOverlayList } from '@/components/quotes/charts/overlays/overlayList'
import { securityOf } from './indexDraft'
import StockLeftMenu from './StockLeftMenu.vue'
import { useIndexList } from './useIndexList'

// The boxes become spies that open nothing, so the tests read their calls and agree to a question
// by calling its `onOk`.
vi.mock('@/components/common/dialogs/boxes')
/**
 * Hoisted because `vi.mock` factories are moved above the imports and could not reach an ordinary
 * constant.
 */
const platform = vi.hoisted(() => ({
  getAllTabsMeta: async () => [
    { id: 'first', code: '10000' },
    { id: 'second', code: '10100' },
    { id: 'third', code: TICK_DETAIL },
  ],
  closeTabById: vi.fn(),
}))
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      platform,
      logger: { log: () => {} },
      fin: { cache: { getProdDetail: async () => ({ hq_type_code: 'ESA.M' }) } },
    },
  }),
}))

const service = vi.hoisted(() => {
  // Each pending request leaves its resolver here. The tests take them from the front, oldest
  // first, and so decide when the service answers.
  const answers: (() => void)[] = []
  return {
    answers,
    indexList: ['甲', '乙', '丙'].map((name) => ({ id: name, name })),
    // Reads the list at the time of the call, so it sees the arrays that additions and deletions
    // put in place.
    getIndex: async () => service.indexList,
    /** The servers know each index once. */
    async deleteIndex(id: string) {
      // Decided when the request is made and not when it is answered: a deletion sent after the
      // first has completed gets false.
      const isKnown = service.indexList.some((index) => index.id === id)
      await new Promise<void>((answer) => answers.push(answer))
      service.indexList = service.indexList.filter((index) => index.id !== id)
      return isKnown
    },
    async addIndex(name: string) {
      await new Promise<void>((answer) => answers.push(answer))
      // The name is checked after the wait, against the list as it stands when the answer is let
      // through.
      if (service.indexList.some((index) => index.name === name))
        return { success: false, errorMsg: '已经存在' }
      service.indexList = [...service.indexList, { id: name, name }]
      return { success: true, data: name }
    },
  }
})
const storage = vi.hoisted(() => new Map<string, unknown>())
vi.mock('@/app_shell/storage/pageStorage', () => ({ storage }))
vi.mock('@/app_shell/records/customIndexes', () => ({ customIndexService: service }))

// The tests compare whole lists of calls, so calls left from the test before would break them.
beforeEach(() => void vi.clearAllMocks())

/**
 * Joins the composable to the menu as a parent view does: the list goes down as props, and
 * refreshing and deleting come back as events.
 */
const Host = defineComponent(() => {
  const { indexList, indexSelected, refreshIndex, deleteIndex } = useIndexList()
  return () =>
    h(StockLeftMenu, {
      indexList: indexList.value,
      indexSelected: indexSelected.value,
      onRefreshIndex: refreshIndex,
      onDeleteIndex: deleteIndex,
    })
})

test('who closes the dialog before the service has answered still sees the new index, or why there is none', async () => {
  const pinia = createPinia()
  setActivePinia(pinia)
  // Two shares are the fewest with which an index may be created.
  const items = ['600000', '600036'].map((prod_code) => ({ prod_code, finance_mic: 'XSHG' }))
  useOptionalsStore().data = { default: { id: '1', name: '', items } }
  const menu = mount(Host, { global: { plugins: [pinia], stubs: ['DatePicker'] } })
  const press = async (caption: string) => {
    await menu
      .findAll('button')
      .find((button) => button.text() === caption)!
      .trigger('click')
    await flushPromises()
  }
  // The fake service outlives the test, so its list is put back at the end for the next one.
  const before = service.indexList
  // The first round creates 丁; the second asks for the same name and is refused. Each time the
  // dialog is cancelled before the answer is let through, so the refusal has to appear in a
  // message box, and 丁 stays selected.
  for (let time = 0; time < 2; time++) {
    await press('新建')
    await menu.get('[aria-label=指数名称]').setValue('丁')
    await press('确定')
    await press('取消')
    service.answers.shift()!()
    await flushPromises()
    expect(menu.get('[aria-pressed=true]').text()).toBe('丁')
  }
  expect(vi.mocked(showMessageBox).mock.calls).toEqual([[{ message: '“丁”未能新建：已经存在' }]])
  service.indexList = before
})

test('a question that outlasts an earlier deletion is still about the same index, which leaves the watch lists and all views', async () => {
  const pinia = createPinia()
  setActivePinia(pinia)
  const watchLists = useOptionalsStore()
  const watched = [securityOf(service.indexList[0] as CustomIndex)]
  const list = { id: '1', name: '', items: watched }
  // Only the default list holds the index, so a removal from the other one would show up as an
  // extra call.
  watchLists.data = { default: list, other: { ...list, items: [] } }
  const common = useCommonStore()
  common.stockCodeKey = watched[0]!
  useShortcutKeyStore().setTickDetailStock(watched[0]!)
  const overlaid = useOverlayList({
    overlayName: 'klineOverlaySymbol',
    lineType: 'kline',
    symbol: () => '600000.XSHG',
  })
  // Two indexes lie over the chart, to show that only the deleted one is taken off.
  for (const id of ['甲', '乙']) overlaid.add(securityOf({ id, name: id } as CustomIndex))
  // Replaced so that the call is recorded and nothing is saved.
  const removed = vi.spyOn(watchLists, 'removeStock').mockResolvedValue()
  const menu = mount(Host, { global: { plugins: [pinia] } })
  await flushPromises()
  const ask = () => menu.findAll('header button')[1]!.trigger('click')
  // Answers the latest question asked. It can be called again later, as the last call stays on
  // record.
  const agree = () => vi.mocked(showConfirmBox).mock.lastCall![0].onOk!()
  async function answer() {
    service.answers.shift()!()
    await flushPromises()
    return menu.findAll('.indexes button').map((button) => button.text())
  }

  // The second question is asked while the first deletion still waits for its answer, so both are
  // about 甲.
  await ask()
  agree()
  await ask()
  expect(await answer()).toEqual(['乙', '丙'])
  expect(removed.mock.calls).toEqual([[{ items: watched, groupId: 'default' }]])
  // The tab with code 10000 stays open, as it is not among the views that show the index.
  expect(platform.closeTabById.mock.calls).toEqual([['second'], ['third']])
  expect(common.stockCodeKey.prod_code).not.toBe(watched[0]!.prod_code)
  // The tick view had a subject of its own and must now follow the replacement security.
  expect(securityShownBy(TICK_DETAIL)).toEqual(common.stockCodeKey)
  expect(overlaid.items.value.map(({ prod_code }) => prod_code)).toEqual(['乙'])
  // Agrees to the second question once 甲 is gone and 乙 is selected. The service answers false, but
  // no position is found for the id, so the deletion ends without a message. If the question went
  // by the current selection, 乙 would be deleted here.
  agree()
  expect(await answer()).toEqual(['乙', '丙'])
  expect(openMessageBox).not.toHaveBeenCalled()
})
