// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import type { StockCodeKey } from '@/contract/security'
import QuoteChart from '../hub/QuoteChart.vue'
import type { KlineInfoData } from '../info_board/types'
import { barsTab, ticksTab } from './chartPanel'
import KlineTrendChart from './KlineTrendChart.vue'

/**
 * Vitest moves `vi.mock` above the imports, so a mock that a factory uses at once must come from
 * `vi.hoisted`, or it would not exist yet.
 */
const { IsCurrencyFund } = vi.hoisted(() => ({ IsCurrencyFund: vi.fn() }))
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: {} }) }))
// No live price exists here, so no reported bar counts as the newest, and the header shows just
// what `report` hands over.
vi.mock('@/market_data/live/useLiveQuotes', () => ({
  useLiveQuotes: () => ({ get: () => undefined }),
}))
vi.mock('@/market_data/rules', () => ({ marketRules: { IsCurrencyFund } }))
// The stub draws nothing. It declares `currentType` so that a test can read the period that the
// panel passes down, and `report` emits the chart's event in its place.
vi.mock('../hub/QuoteChart.vue', () => ({
  default: { props: ['currentType'], render: () => null },
}))

/**
 * The name doubles as the code, so a security with another name is also another security to the
 * panel.
 */
const of = (finance_mic: string, hq_type_code: string, prod_name = '甲'): StockCodeKey => ({
  prod_code: prod_name,
  finance_mic,
  hq_type_code,
  prod_name,
})
const share = of('XSHG', 'ESA.M')
const bond = of('BONDCFES', 'FBR')
const rate = of('MMCFES', 'CBSA')
const currency = of('RDNQ', 'GFSQ', '欧元即期报价')
const fund = of('OF', '')

type Props = InstanceType<typeof KlineTrendChart>['$props']

function show(selectedStock: Props['selectedStock'], more: Partial<Props> = {}) {
  const panel = mount(KlineTrendChart, {
    props: { selectedStock, ...more },
    attachTo: document.body,
  })
  const texts = (selector: string) => panel.findAll(selector).map((each) => each.text())
  return {
    panel,
    tabs: () => texts('[role=tab]'),
    // Joins the texts of the header's children in their order on screen. A header that is in the
    // document but not visible reads as 'hidden'.
    header: () => (panel.get('header').isVisible() ? texts('header > *').join('|') : 'hidden'),
    chooseBars: () => panel.get('[title=K线图]').trigger('click'),
    async report(record: Partial<KlineInfoData> = {}) {
      // The numbers agree with each other: 2.5 - 2.4 is 0.1, and 0.1 / 2.4 is 4.17 per cent. Four
      // decimals make the price read 2.5000.
      const bar = {
        Close: 2.5,
        YClose: 2.4,
        Px_change: '0.1000',
        Increase: '4.17',
        Px_precision: 4,
      }
      panel.getComponent(QuoteChart).vm.$emit('handlerColumnData', { ...bar, ...record })
      // The wait covers the redrawing and also an answer about the type of a fund that is still
      // under way.
      await flushPromises()
    },
  }
}

// Each test gets its own Pinia, so nothing kept in a store reaches the next one.
beforeEach(() => void setActivePinia(createPinia()))

const bars = { klineTrendTab: [barsTab] }

// Each row gives the security, further props, changes to the bar and the expected header. A change
// of 0.1 reads 10BP for a yield, 10.00BP for a rate and 0.1000 for a price. The long price is cut,
// not rounded: 123456.789 becomes 123456.78. Without a `BuyPrice` the currency falls back to
// `Close`.
it.each<[string, Props['selectedStock'], Partial<Props>, Partial<KlineInfoData>, string]>([
  ['a share', share, {}, {}, '甲|2.5000|4.17%|0.1000'],
  ['bars', share, bars, { period: '周线' }, '周线|甲|2.5000|4.17%|0.1000'],
  [
    'adjusted bars',
    share,
    bars,
    { period: '周线', adjustment: '后复权' },
    '周线 后复权|甲|2.5000|4.17%|0.1000',
  ],
  ['a long price', share, {}, { Close: 123456.789 }, '甲|123456.78|4.17%|0.1000'],
  ['no changes', share, { hasChangeOrIncrease: false }, {}, '甲|2.5000'],
  ["a currency's minutes", currency, {}, {}, '欧元 买价|2.5000|4.17%|0.1000'],
  ['a yield', bond, {}, { InterBankBondDataType: 1 }, '甲|2.5000|10BP'],
  ["a bond's price", bond, {}, { InterBankBondDataType: 2 }, '甲|2.5000|0.1000'],
  ['a rate', rate, bars, {}, '日线|甲|2.5000|10.00BP'],
  ["a rate's day", rate, {}, {}, 'hidden'],
  ['a commodity index', of('CCI', 'CCCCI'), {}, {}, '甲'],
  [
    'a currency',
    currency,
    { klineTrendTab: [ticksTab] },
    { BuyPrice: 2.3 },
    '欧元 买价|2.3000|4.17%|0.1000',
  ],
  [
    'a cross rate',
    { ...currency, chartTitle: 'EUR/USD' },
    { featureType: 20 },
    {},
    'EUR/USD|2.5000|4.17%|0.1000',
  ],
])('writes the header of %s', async (_, security, props, record, expected) => {
  const { report, header } = show(security, props)
  await report(record)
  expect(header()).toBe(expected)
})

// At four decimals 2.40001 reads 2.4000, the same as the close before, so it is flat although it
// is the larger number.
it.each([
  [2.5, 'increase'],
  [2.3, 'decrease'],
  [2.40001, 'flat'],
])('colours a price of %f against the close before as it reads', async (Close, color) => {
  const { panel, report } = show(share)
  await report({ Close })
  expect(panel.get('h2 + span').classes()).toEqual([color])
})

it('keeps the tab for the next security, and none of the figures', async () => {
  const { panel, tabs, header, report, chooseBars } = show(share)
  expect(tabs()).toEqual(['分时图', 'K线图'])
  await chooseBars()
  await report()
  // The share opened with minutes and this one opens with ticks, so the first tab changes while
  // the chosen second one has to stay.
  await panel.setProps({ selectedStock: of('MMCFES', 'CPR', '乙') })
  expect(tabs()).toEqual(['Tick图', 'K线图'])
  // The period is named before any bar is reported. Just two figures follow, since an interbank
  // repo has no change in per cent.
  expect(header()).toBe('日线|乙|--|--')
  expect(panel.getComponent(QuoteChart).props('currentType')).toBe(6)
})

it.each([of('FXCFES', 'FSRX'), bond])('offers the ticks of $finance_mic first', (security) => {
  expect(show(security).tabs()).toEqual(['Tick图', 'K线图'])
})

it('has no strip for tabs that need none', () => {
  // `findAll` also finds elements that are merely hidden, so an empty list means that the strip is
  // not rendered at all.
  expect(show(share, { klineTrendTab: [{ ...barsTab, show: false }] }).tabs()).toEqual([])
})

it.each([
  [1, 'hidden', '日线|甲|2.5000'],
  [2, 'hidden', '日线|甲|2.5000'],
  [3, '甲 实时估值|2.5000|4.17%|0.1000', '日线|甲|2.5000|4.17%|0.1000'],
])('shows a fund of the type %i', async (value, ofDay, ofBars) => {
  // Set before mounting, because the panel asks for the type as soon as it has a fund. Types 1 and
  // 2 count as currency funds: no header within the day, and no changes over bars.
  IsCurrencyFund.mockResolvedValue(value < 3)
  const { header, report, chooseBars } = show(fund)
  await report()
  expect(header()).toBe(ofDay)
  await chooseBars()
  expect(header()).toBe(ofBars)
})

it("takes no late word of a fund for the next security's", async () => {
  let answer = (_: boolean) => {}
  // The promise runs its function at once, so `answer` already holds the real `resolve` when the
  // panel is mounted.
  IsCurrencyFund.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const { panel, header, report } = show(fund)
  await panel.setProps({ selectedStock: share })
  // Comes after the change of security on purpose. Were the answer taken for the share, its header
  // would be hidden like that of a currency fund.
  answer(true)
  await report()
  expect(header()).toBe('甲|2.5000|4.17%|0.1000')
})
