// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import QuoteChart from '../hub/QuoteChart.vue'
import CompareStockRightCharts from './CompareStockRightCharts.vue'
import QuoteBoardRightCharts from './QuoteBoardRightCharts.vue'

// Vitest hoists the mocks above the imports, so the components mounted below already get these
// replacements when they load.
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { logger: { log: vi.fn() } } }) }))
vi.mock('@/market_data/live/useLiveQuotes', () => ({
  // No key has a live quote here, so the figures in a title can come only from the event that a
  // test emits.
  useLiveQuotes: () => ({ get: () => undefined }),
}))
// The stub draws nothing but declares `currentType`, so a test can read from its props which
// period a chart was given.
vi.mock('../hub/QuoteChart.vue', () => ({
  default: { props: ['currentType'], render: () => null },
}))

const share = { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: 'ESA.M', prod_name: '浦发' }

beforeEach(() => void setActivePinia(createPinia()))

// The last column lists the `currentType` of the charts from first to last. Without a security
// there is no chart at all.
it.each([
  ['nothing', undefined, []],
  ['a share', share, [-1, 6]],
  ['a repo', { ...share, finance_mic: 'MMCFES', hq_type_code: 'CPR' }, [-3, 6]],
  ['an interbank bond', { ...share, finance_mic: 'BONDCFES', hq_type_code: 'FBR' }, [-3, 6]],
])('charts %s beside a board', (_, stockCodeKey, periods) => {
  const side = mount(QuoteBoardRightCharts, { props: { stockCodeKey } })
  expect(side.findAllComponents(QuoteChart).map((chart) => chart.props('currentType'))).toEqual(
    periods,
  )
  expect(side.find('[role=tab]').exists()).toBe(false)
})

it('keeps the tab of a twin, but not its figures, for the next one', async () => {
  const side = mount(CompareStockRightCharts, { props: { stockCodeKey: share, type: 1 } })
  const title = () => side.findAll('.chart-title > *').map((part) => part.text())
  // With `Px_precision` 3 the close 10.5 reads 10.500 and the change 0.5 reads 0.500.
  const record = { Close: 10.5, YClose: 10, Px_change: 0.5, Px_precision: 3 }
  side.getComponent(QuoteChart).vm.$emit('handlerColumnData', record)
  await side.vm.$nextTick()
  expect(title()).toEqual(['分时', '浦发', '10.500', '--', '0.500'])
  await side.get('[title=H股K线]').trigger('click')
  // Security and type change in one update. The choice of the K-line tab carries over to the tab
  // of the new type, while the figures of the former record fall back to dashes.
  await side.setProps({
    stockCodeKey: { ...share, prod_code: '900901', prod_name: '云赛' },
    type: 5,
  })
  expect(title()).toEqual(['日线', '云赛', '--', '--', '--'])
  expect(side.get('[aria-selected=true]').text()).toBe('B股K线')
  await side.setProps({ stockCodeKey: undefined })
  expect(side.text()).toBe('')
})
