/*
 * Checks what comes in front when look-ups end in another order than they were asked for. The fake
 * platform plays the window of the tabs: it asks `bringToFront` again and notes each tab as in
 * front or behind. Stores and `tabs` are new for every test, but the counters in order.ts live on;
 * that does no harm, as later jumps only get greater numbers.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { StockCodeKey } from '@/contract/security'
import type { AddTabOptions } from '@/contract/topics'

const getGilcodeByHscode = vi.fn()
let tabs: string[]
vi.mock('../zuf', () => ({
  zuf: fakeZuf({
    api: {
      fin: {
        cache: { getHqTypeCode: async () => 'ESA.M', getProductList: () => [] },
        plate: { getGilcodeByHscode },
      },
      platform: {
        // `requestTab` has already put the same jump in front. An equal jump counts as newer, so
        // asking twice gives the same answer.
        publish: async (_topic: string, { code, jump }: AddTabOptions) =>
          void tabs.push(bringToFront(jump!) ? `${code}` : `${code} behind`),
      },
    },
    channel: { publish: () => {} },
  }),
}))
const jumps = await import('./jumps')
const { PATIENCE } = await import('./choices')
const { nextSecurity } = await import('./nextSecurity')
const { bringToFront, goToTab } = await import('./order')
const { subjectStores } = await import('./subjects')
const { useCommonStore } = await import('../store/common')
const { useShortcutKeyStore } = await import('../store/shortcutKey')

beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
  tabs = []
})
afterEach(() => vi.useRealTimers())

/**
 * Without `found` it ends with undefined, as a look-up that finds nothing.
 */
const after = <Found>(time: number, found?: Found) =>
  new Promise<Found | undefined>((resolve) => setTimeout(resolve, time, found))
const share = (prod_code: string, hq_type_code = 'ESA.M'): StockCodeKey => ({
  prod_code,
  finance_mic: 'XSHG',
  hq_type_code,
  prod_name: prod_code,
})
/**
 * Category 310000 fits a rule that names no exchange, so none is needed here.
 */
const mappingOf = (code: string) => [
  { gilcode: `${code}.SH`, secucategoryone: 310000, secucategorytwo: 1 },
]

/** Everything that is looked up for so long before it opens, and what its view then shows. */
const ways: Record<string, [code: string, open: (stock: string, time: number) => unknown]> = {
  'a code whose search lasts': [
    '10100',
    (stock, time) =>
      jumps.openFound(after(time, share(stock)), (security, jump) =>
        jumps.openView('10100', { security }, jump),
      ),
  ],
  'a row whose security is looked up': [
    '10100',
    (stock, time) => jumps.jumpWithinMarket(after(time, share(stock))),
  ],
  'the trades of one': [
    '10104',
    (stock, time) => jumps.openView('10104', after(time, { security: share(stock) })),
  ],
  "a company's material": [
    'MBQ10002-F9',
    (stock, time) => {
      // The table itself is slow here. The answer is set for one call, so two openings in a row
      // each get their own delay and code.
      getGilcodeByHscode.mockReturnValueOnce(after(time, mappingOf(stock)))
      return jumps.jumpToDeepMaterial(share(stock))
    },
  ],
}

/**
 * Functions, because each test has new stores that must be read after the jump.
 */
const shown: Partial<Record<string, () => unknown>> = {
  10100: () => useCommonStore().stockCodeKey.prod_code,
  10104: () => subjectStores['10104']!.get()!.prod_code,
  'MBQ10002-F9': () => useShortcutKeyStore().deepMaterial.code,
}

it.each(Object.entries(ways))(
  '%s comes in front, or behind what its user has gone to, or not at all where he has opened it for something newer',
  async (_, [code, open]) => {
    void open('1', 50)
    await vi.advanceTimersByTimeAsync(60)
    expect(tabs).toEqual([code])

    // `goToTab` begins a newer jump and puts it in front at once. When '2' is found after 50 ms,
    // its tab is still requested, but behind.
    void open('2', 50)
    goToTab()
    await vi.advanceTimersByTimeAsync(60)
    expect(tabs).toEqual([code, `${code} behind`])

    // '4' is found after 10 ms and claims the view. At 50 ms `claimView` turns '3' away, so no tab
    // is requested for it and the list grows by one.
    void open('3', 50)
    void open('4', 10)
    await vi.advanceTimersByTimeAsync(60)
    expect(tabs).toEqual([code, `${code} behind`, code])
    expect(shown[code]?.()).toBe(shown[code] && '4')
  },
)

it('leaves in front what was opened while the type of a security was looked up', async () => {
  // The empty type has to be looked up first. 10101 needs nothing, so its tab is requested earlier
  // and with the newer jump.
  void jumps.openView('10100', { security: share('1', '') })
  void jumps.openView('10101')
  await vi.advanceTimersByTimeAsync(0)
  expect(tabs).toEqual(['10101', '10100 behind'])
})

it('brings what was asked for before something that is not found', async () => {
  void jumps.jumpWithinMarket(after(20, share('1')))
  // Beginning a jump does not yet move what is in front; only its tab does. The first is therefore
  // in front at 20 ms, although a newer one has begun.
  void jumps.jumpWithinMarket(after(50))
  await vi.advanceTimersByTimeAsync(60)
  expect(tabs).toEqual(['10100'])
})

it('has what is pressed wait for the security chosen before, or be for nothing', async () => {
  const answers: unknown[] = []
  // Notes a pair: the answer, and the current security at the moment it came.
  const press = async () => answers.push(await nextSecurity.arrived(), shown[10100]!())
  const choose = (stock: string | undefined, time: number) =>
    void jumps.jumpWithinMarket(after(time, stock && share(stock)) as Promise<StockCodeKey>)
  choose('1', 20)
  expect(nextSecurity.isMeant()).toBe(true)
  // Holds on to '1', the one coming now. Choosing '2' afterwards does not change what this press
  // waits for.
  void press()
  choose('2', 50)
  await vi.advanceTimersByTimeAsync(60)
  expect(answers.splice(0)).toEqual([true, '1'])

  choose('3', 50)
  // Waits for '3', which ends at 50 ms and is turned away because '4' has had the view since 20
  // ms. The answer is false.
  void press()
  choose('4', 20)
  await vi.advanceTimersByTimeAsync(60)
  // Nothing is found, so this press is answered false too, and '4' stays current.
  choose(undefined, 20)
  void press()
  await vi.advanceTimersByTimeAsync(60)
  expect(answers.splice(0)).toEqual([false, '4', false, '4'])

  // Would take 10 ms longer than anyone waits. After `goToTab` it is still coming but no longer
  // meant, and once PATIENCE is over it is given up although its look-up has not ended.
  choose('5', PATIENCE + 10)
  goToTab()
  expect([nextSecurity.isMeant(), nextSecurity.isComing()]).toEqual([false, true])
  await vi.advanceTimersByTimeAsync(PATIENCE)
  expect(nextSecurity.isComing()).toBe(false)
})
