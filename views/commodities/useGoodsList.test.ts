/*
 * Runs `useGoodsList` against faked market members, topics and view activity. It follows one tab
 * through two new days, the first in view and the second hidden, and checks when the list is
 * replaced and that the chosen variety survives.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, nextTick, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import type { RootParams } from '@/components/common/viewActivity'
import { goodsTabs } from './goodsTabs'

/**
 * Read at every faked request, so assigning it changes the next reply.
 */
let names = ''
vi.mock('@/market_data/requests/members', () => ({
  membersOfMarket: async () =>
    names.split(' ').map((prod_name, i) => ({
      prod_code_all: `${i}.CCFX`,
      prod_name,
      hq_type_code: 'CCFX.F.IF',
    })),
}))
/**
 * Collects the subscribed handlers so that `beginDay` can call them.
 */
const topics = vi.hoisted(() => [] as ((markets: string[]) => void)[])
vi.mock('@/components/common/useTopic', () => ({
  useTopic: (_: string, handler: (markets: string[]) => void) => topics.push(handler),
}))
vi.mock('@/app_shell/utils/log', () => ({ log: vi.fn() }))
const view = reactive<RootParams>({ isActive: true })
vi.mock('@/components/common/viewActivity', () => ({ useViewActivity: () => view }))
const { useGoodsList } = await import('./useGoodsList')

it('lists a new day’s contracts once they are looked at, under the variety that was chosen', async () => {
  setActivePinia(createPinia())
  names = '沪深指数 沪深2701 上证指数 上证2701'
  const tab = goodsTabs.find(({ name }) => name === '中金所')!
  const goods = effectScope().run(() => useGoodsList(() => tab))!
  const shown = () => goods.products.value.map(({ prod_name }) => prod_name).join(' ')
  await vi.waitFor(() => expect(shown()).toBe(names))
  goods.subSelectedTab.value = goods.subTabs.value[1]
  async function beginDay() {
    topics.forEach((tell) => tell(['CCFX']))
    await nextTick()
    // Lets pending promises settle, so that a reload would have shown its effect before the checks
    // that follow.
    await new Promise(setImmediate)
  }

  const before = goods.products.value
  await beginDay()
  // An equal reply must leave the very same array in place, hence `toBe`.
  expect(goods.products.value).toBe(before)

  Object.assign(view, { isActive: false })
  names = '沪深指数 沪深2702 上证指数 上证2702'
  await beginDay()
  expect(goods.products.value).toBe(before)
  Object.assign(view, { isActive: true })
  await vi.waitFor(() => expect(shown()).toBe(names))
  // Found again by name, although the sub-tabs were derived anew.
  expect(goods.subSelectedTab.value?.name).toBe('上证')
})
