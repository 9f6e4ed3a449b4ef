// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { useOptionalsStore } from '@/app_shell/store/optionals'
import QuoteBoardTable from '@/components/quotes/board/QuoteBoardTable.vue'
import OptionalQuote from './OptionalQuote.vue'

vi.mock('@/app_shell/zuf', () => ({ zuf: {} }))
vi.mock('@/components/quotes/board/QuoteBoardTable.vue', () => ({
  default: { props: ['params'], render: () => null },
}))

// The panel is mounted before the store has any lists, so the group it was asked for does not
// exist yet. It must pick that group up on arrival, follow its new name, and fall back to the
// default list once the group is deleted.
it('follows the list that it shows through its arrival, a new name and its end', async () => {
  setActivePinia(createPinia())
  const store = useOptionalsStore()
  const panel = mount(OptionalQuote, { props: { params: { groupId: 'custom甲' } } })
  // Reads the list key, the name given to the table and the label of the selected tab together,
  // since the three must not drift apart.
  async function shown() {
    await flushPromises()
    const { blockCode, name } = panel.getComponent(QuoteBoardTable).props('params')
    return [blockCode, name, panel.get('[aria-selected=true]').text()]
  }
  store.data = {
    default: { id: '1', name: '自选股', items: [] },
    custom甲: { id: '2', name: '甲', items: [] },
  }
  expect(await shown()).toEqual(['custom甲', '甲', '甲'])
  store.data.custom甲!.name = '乙'
  expect(await shown()).toEqual(['custom甲', '乙', '乙'])
  delete store.data.custom甲
  expect(await shown()).toEqual(['default', '自选股', '自选股'])
})

// The selected security was the last row. When the list becomes empty the panel has to report
// undefined, or the rest of the screen would stay on a security that is no longer listed.
it('lets go of the security that was removed last', async () => {
  setActivePinia(createPinia())
  const panel = mount(OptionalQuote)
  const table = panel.getComponent(QuoteBoardTable)
  const security = { prod_code: '600519', finance_mic: 'XSHG', hq_type_code: 'ESA.M' }
  table.vm.$emit('updateProductList', [security])
  table.vm.$emit('changeSelectedStock', { code: security, index: 0 })
  table.vm.$emit('updateProductList', [])
  const told = panel.emitted<[unknown]>('changeSelectedStock')!.map(([stock]) => stock)
  expect(told).toEqual([security, undefined])
})
