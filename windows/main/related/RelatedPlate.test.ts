// @vitest-environment happy-dom
import { enableAutoUnmount, flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reactive } from 'vue'

/**
 * The handler that the pop-up's latest subscription handed over; `send` calls it in place of a
 * real message.
 */
let hear: (message: object) => void
const query = vi.fn()
const publish = vi.fn()
const getSectorByBlockcode = vi.fn()
const showMessageBox = vi.fn()
/**
 * Reactive, so that a quote set after the mount still reaches the rows on show.
 */
const quotes = reactive(new Map<string, object>())
// The factories use the constants above, so the modules that need them are imported further down
// with `await import`, once those constants exist.
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    channel: { subscribe: (_: string, to: typeof hear) => (hear = to), unSubscribe: vi.fn() },
    api: {
      platform: { publish },
      logger: { log: vi.fn() },
      fin: {
        block: { query },
        plate: { getSectorByBlockcode },
        cache: { getHqTypeCode: async () => 'ES' },
      },
    },
  }),
}))
vi.mock('@/market_data/live/useLiveQuotes', () => ({ useLiveQuotes: () => quotes }))
vi.mock('@/components/common/dialogs/boxes', () => ({ showMessageBox }))
const { default: RelatedPlate } = await import('./RelatedPlate.vue')
const { useCommonStore } = await import('@/app_shell/store/common')
const { useQuotesStore } = await import('@/app_shell/store/quotes')

const bank = { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: 'ESA.M', prod_name: '浦发' }
const wine = { ...bank, prod_code: '600519', prod_name: '茅台' }
/** A share without its type, which decides whether it has sectors. */
const tencent = { prod_code: '00700', finance_mic: 'XHKG-M' }
/**
 * Row 1 has another type than the rest, so it must come out as another kind. Row 10 has the code
 * 8010, and its quote the key 8010.VEPUHS.
 */
const sectors = Array.from({ length: 30 }, (_, row) => [
  `80${row}`,
  `板块${row}`,
  row === 1 ? 'XBHS.NEW' : 'VEPUHS.GN',
])

let popUp: VueWrapper
const rows = () =>
  popUp.findAll('.grid-row').map((row) => row.findAll('.grid-cell').map((cell) => cell.text()))
const isShown = () => popUp.find('[role=dialog]').exists()

async function send(eventName: string, code?: object) {
  hear({ eventName, code })
  await flushPromises()
}

enableAutoUnmount(afterEach)
// Pinia must be active before the mount, because setup code that asks for a store needs it. The
// usual answer of `query` is set here, so that a test can override a single call.
beforeEach(() => {
  setActivePinia(createPinia())
  vi.clearAllMocks()
  quotes.clear()
  query.mockImplementation(async ({ prod_code }) => ({ data: { [prod_code]: sectors } }))
  popUp = mount(RelatedPlate)
})

it('gives each sector its own change, and none while it does not trade', async () => {
  await send('open', bank)
  quotes.set('8010.VEPUHS', { px_change_rate: -1.234, trade_status: 'TRADE' })
  quotes.set('802.VEPUHS', { px_change_rate: 2, trade_status: 'SUSP' })
  await flushPromises()
  expect(popUp.find('header').text()).toBe('浦发（ 600000 ） 所属板块')
  // Row 1 has no quote and stays blank, row 2 is suspended and shows no number despite its 2, and
  // row 10 rounds -1.234 to two places.
  expect([1, 2, 10].map((row) => rows()[row])).toEqual([
    ['板块1', '其他', ''],
    ['板块2', '概念', '--'],
    ['板块10', '概念', '-1.23%'],
  ])
  expect(popUp.findAll('.increase, .decrease').map((cell) => cell.text())).toEqual(['-1.23%'])
})

it('follows the selection only while it is open, and never shows the former rows', async () => {
  // Neither message opens it: a change needs a security that is already wanted, and an opening
  // needs a code.
  await send('change', bank)
  await send('open')
  expect(isShown()).toBe(false)
  await send('open', bank)
  await send('open', bank)
  expect(query).toHaveBeenCalledOnce()
  // Fails one call alone; the retry below gets the usual rows again.
  query.mockRejectedValueOnce(new Error('down'))
  await send('change', wine)
  expect(rows()).toEqual([])
  expect(popUp.text()).toMatch(/茅台.*所属板块未能加载/s)
  await popUp.find('[role=status] button').trigger('click')
  await flushPromises()
  expect(rows()).toHaveLength(11)
})

it.each([
  ['stays for a Hong Kong share', () => send('change', tencent), true],
  ['goes for a currency', () => send('change', { ...tencent, finance_mic: 'FXCFES' }), false],
  ['goes with its tab', () => useCommonStore().setSelectedTab({ code: '10100' }), false],
  ['goes by its button', () => popUp.find('.close').trigger('click'), false],
])('%s', async (_, act, stays) => {
  await send('open', bank)
  await act()
  await flushPromises()
  // Once the pop-up has closed, no security is wanted, so this later change must not bring it
  // back.
  await send('change', wine)
  expect(isShown()).toBe(stays)
})

it('pages from a list without an active row', async () => {
  await send('open', bank)
  const seen = []
  for (const key of ['PageDown', 'PageDown', 'PageDown']) {
    await popUp.find('[role=rowgroup]').trigger('keydown', { key })
    seen.push(`${rows()[0]![0]} ${popUp.find('.active .grid-cell').text()}`)
  }
  // Eleven rows fit. The first page makes the last visible row active and the second starts right
  // after it. The third would end at row 32, so it stops at 29 and starts at 19.
  expect(seen).toEqual(['板块0 板块10', '板块11 板块21', '板块19 板块29'])
})

it.each([
  ['has a record', async () => [{ sectornum: 7, prod_name: '板块0' }], [{ id: 7 }], 0],
  ['has none', async () => [], [], 0],
  ['cannot be looked up', () => Promise.reject(new Error('down')), [], 1],
])('opens the board for a sector that %s', async (_, lookUp, tabs, messages) => {
  getSectorByBlockcode.mockImplementationOnce(lookUp)
  await send('open', bank)
  await popUp.find('.grid-row').trigger('dblclick')
  await flushPromises()
  // The tab is asked for before the lookup answers, so it is expected even where the lookup fails.
  expect(publish.mock.calls).toMatchObject([['vyr/main/tab/create', { code: '10200' }]])
  expect(useQuotesStore().quoteBoardTabs).toMatchObject(tabs)
  expect(showMessageBox).toHaveBeenCalledTimes(messages)
})
