/*
 * Drives the jumps against a fake zuf that notes in `heard`, in order, what is published or
 * tracked. The tests compare this list, and what the stores hold afterwards, with what each jump
 * should lead to. Stores and list start empty for every test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'

const getGilcodeByHscode = vi.fn()
const heard: unknown[] = []
/**
 * Channel, platform and tracking share one list, so the order between them is checked too.
 */
const record = (topic: string, data: unknown) => void heard.push([topic, data])
vi.mock('../zuf', () => ({
  zuf: fakeZuf({
    api: {
      fin: { cache: { getHqTypeCode: async () => 'ESA.M' }, plate: { getGilcodeByHscode } },
      platform: { publish: async (topic: string, data: unknown) => record(topic, data) },
      sa: { track: async (event: unknown) => record('track', event) },
    },
    channel: { publish: record },
  }),
}))

const {
  gilCodeOf,
  jumpToDeepMaterial,
  jumpToQuote,
  jumpToQuoteDetail,
  openDeepMaterialByHscode,
  openView,
} = await import('./jumps')
const { securityShownBy } = await import('./subjects')
const { useCommonStore } = await import('../store/common')
const { useQuotesStore } = await import('../store/quotes')
const { useShortcutKeyStore } = await import('../store/shortcutKey')

const bank = {
  prod_code: '600000',
  finance_mic: 'XSHG',
  hq_type_code: 'ESA.M',
  prod_name: '浦发银行',
}

beforeEach(() => {
  setActivePinia(createPinia())
  // Emptied rather than replaced, since `record` writes to this very array.
  heard.length = 0
})

it('asks once for the quotes of a security, which is then the current one', async () => {
  const { currentTabLastQuote } = useQuotesStore()
  currentTabLastQuote['10200'] = 'board'
  await jumpToQuote(bank, '10200')
  expect(useCommonStore().stockCodeKey).toMatchObject({ prod_code: '600000' })
  // Arrays match only at equal length, so a second request for the tab would fail here.
  expect(heard).toMatchObject([
    ['quotes/setMarketData', 'board'],
    ['vyr/main/tab/create', { code: '10100', name: '行情-浦发银行' }],
    ['quote/relatedPlate', expect.anything()],
  ])
})

it('opens the quotes with the list and the period that come with the call, and else leaves both', async () => {
  const quotes = useQuotesStore()
  const list = { name: '银行', items: [bank] }
  // The period becomes `currentType` in the tab's parameters. `openView` leaves out the message
  // about the last quote that `jumpToQuote` sends, so the tab is heard first.
  await openView('10100', { security: { ...bank }, list, period: 6 })
  expect(heard[0]).toMatchObject(['vyr/main/tab/create', { params: { currentType: 6 } }])
  await jumpToQuote({ ...bank })
  expect(quotes.marketData).toEqual(list)

  // A prepared list serves one jump and is then cleared. If it were still there, the last jump
  // below would bring 白酒 back in place of the list given to `openView`.
  quotes.updatePrepareMarketData({ name: '白酒', items: [] })
  await jumpToQuote({ ...bank })
  expect(quotes.marketData?.name).toBe('白酒')
  await openView('10100', { security: { ...bank }, list })
  await jumpToQuote({ ...bank })
  expect(quotes.marketData).toEqual(list)
})

it('opens the trades of a security and reports it', async () => {
  await jumpToQuoteDetail(bank)
  expect(useShortcutKeyStore().tickDetailStock).toMatchObject({ prod_code: '600000' })
  // The report is sent before the view is opened and is not waited for, hence its place.
  expect(heard).toMatchObject([
    ['track', expect.objectContaining({ stock_code: '600000.XSHG', stock_name: '浦发银行' })],
    ['vyr/main/tab/create', { code: '10104' }],
  ])
})

it('opens any view for a security, each for its own', async () => {
  const other = { ...bank, prod_code: '600036' }
  await openView('10219', { security: bank })
  await openView('10220', { security: other })
  // Nothing was opened in 10221, so the current security of the common store is expected for it.
  expect(['10219', '10220', '10221'].map((code) => securityShownBy(code).prod_code)).toEqual([
    '600000',
    '600036',
    useCommonStore().stockCodeKey.prod_code,
  ])
  expect(heard).toMatchObject([
    ['vyr/main/tab/create', { code: '10219' }],
    ['vyr/main/tab/create', { code: '10220' }],
  ])
})

it('goes nowhere without material', async () => {
  // 'XNAS' is among the markets without material, so `showF9` ends the jump before any look-up.
  await jumpToDeepMaterial({ ...bank, finance_mic: 'XNAS' })
  expect(heard).toEqual([])
})

// In the second address the greedy beginning of the pattern runs on to the last 'thematic/';
// stopping at the first would give 'thematic' as the code.
it.each([
  ['https://x.cn/thematic/stock/600000.SH?x=1', '600000.SH'],
  ['https://x.cn/thematic/a/thematic/fund/000011.OF/table', '000011.OF'],
  ['https://x.cn/stock/600000.SH', undefined],
])('reads the security of %s', (address, code) => {
  expect(gilCodeOf(address)).toBe(code)
})

// These rules differ from those behind `f9Page`'s default: 210004 counts as rate securities,
// 210006 as a plain bond, and 510009 fits no row, which leaves both fields empty.
it.each([
  [210000, 210016, 'BONDF9Convertible', 'MBQ1000242'],
  [210000, 210004, 'BONDF9RateSecurities', 'MBQ1000241'],
  [210000, 210006, 'BONDF9', 'MBQ1000240'],
  [510000, 510009, '', ''],
  [undefined, undefined, '', ''],
])('opens a section of the material on %s / %s', async (one, two, categoryCode, funcID) => {
  const mapping = { gilcode: '600000.SH', secucategoryone: one, secucategorytwo: two }
  getGilcodeByHscode.mockResolvedValueOnce(one ? [mapping] : [])
  // The section is named from the category that was found, so an empty category still gives ':3'.
  await openDeepMaterialByHscode({ ...bank, nodeidFunc: (category) => `${category}:3` })
  expect(useShortcutKeyStore().deepMaterial).toMatchObject({
    categoryCode,
    funcID,
    marketCode: one ? 'SH' : '',
    nodeid: `${categoryCode}:3`,
  })
  // The tab opens even where no page was found, as this way does not ask `showF9` first.
  expect(heard).toMatchObject([['vyr/main/tab/create', { code: 'MBQ10002-F9' }]])
})
