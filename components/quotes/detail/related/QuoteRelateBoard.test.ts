// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { h } from 'vue'
import QuoteBoardTable from '../../board/QuoteBoardTable.vue'
import QuoteRelateBoard from './QuoteRelateBoard.vue'

/**
 * Hoisted along with the mocks, whose factories run before ordinary constants of this module are
 * set.
 */
const query = vi.hoisted(() => vi.fn())
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { fin: { block: { query } }, logger: { log: vi.fn() } } }),
}))
// Stands in for the real table but still renders its slot, so what the panel puts inside can be
// found and clicked.
vi.mock('../../board/QuoteBoardTable.vue', () => ({
  default: {
    props: ['params'],
    setup:
      (_: unknown, { slots }: { slots: { default(): never } }) =>
      () =>
        h('div', slots.default()),
  },
}))

const share = (prod_code: string) => ({ prod_code, finance_mic: 'XSHG', hq_type_code: 'ESA.M' })
/**
 * One sector as a row of code, name and market, filed under the key of the security that was asked
 * for.
 */
const answer = (key: string) => ({ data: { [key]: [['B1', '白酒', 'XBHS.NEW']] } })

it('shows no sectors of another security, be they late or left over', async () => {
  setActivePinia(createPinia())
  query.mockImplementation(async ({ prod_code }) => answer(prod_code))
  const panel = mount(QuoteRelateBoard, { props: { stockCodeKey: share('1') } })
  const tables = panel.findAllComponents(QuoteBoardTable)
  async function lists() {
    await flushPromises()
    return tables.map((table) => table.props('params').blockCode)
  }
  const sector = { prod_code: 'B1', finance_mic: 'XBHS', hq_type_code: 'NEW', blockName: '其他' }
  await lists()
  // Choosing a sector in the first table gives the second one its key as blockCode.
  tables[0]!.vm.$emit('changeSelectedStock', { code: sector })
  expect(await lists()).toMatchObject([[sector], 'B1.XBHS'])

  let answerLate = (_: unknown) => {}
  // The one-time answers are used in order: the first request stays open until answerLate is
  // called, the second fails, and later ones get the usual answer again.
  query.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
  query.mockRejectedValueOnce(new Error('down'))
  await panel.setProps({ stockCodeKey: share('2') })
  await panel.setProps({ stockCodeKey: share('3') })
  answerLate(answer('2.XSHG'))
  // The late answer for security 2 arrives when security 3 is shown and has failed, so neither the
  // old sectors nor the old choice may remain.
  expect(await lists()).toEqual(['', ''])
  await panel.get('[data-load-state=failed] button').trigger('click')
  // The retry brings the sectors back, while the second table stays empty until one is chosen
  // again.
  expect(await lists()).toMatchObject([[sector], ''])
})
