// @vitest-environment happy-dom
import { enableAutoUnmount, mount } from '@vue/test-utils'
import dayjs from 'dayjs'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

/**
 * Made before the modules are imported below, since the mocks hand out these very functions.
 */
const [getMarquee, openPage, useLiveRows] = [vi.fn(), vi.fn(), vi.fn()]
const fin = { news: { getMarquee }, cache: { getMarketSummary: () => undefined } }
vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({ api: { fin, platform: { openPage }, sa: { track() {} } } }),
}))
vi.mock('@/components/quotes/shared/useLiveRows', () => ({ useLiveRows }))
vi.mock('@/components/common/dialogs/boxes', () => ({ openMessageBox() {} }))
const { useRootStore } = await import('@/app_shell/store/root')
const { openFromMarquee, timeLabel } = await import('./headlines')
const { default: QuoteIndexMarquee } = await import('./QuoteIndexMarquee.vue')
const { default: QuoteMarquee } = await import('./QuoteMarquee.vue')

enableAutoUnmount(afterEach)
// Several tests read the first recorded call, so calls of earlier tests must be gone. The clock is
// faked before a component mounts, or its timers would run in real time.
beforeEach(() => {
  setActivePinia(createPinia())
  vi.clearAllMocks()
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

/**
 * Advances the clock and lets promises settle in between; `pass(0)` is enough for a reply and the
 * render after it.
 */
const pass = (time: number) => vi.advanceTimersByTimeAsync(time)
const index = (name: string, finance_mic = 'XSHG') => ({
  prod_code: name,
  prod_name: name,
  finance_mic,
  hq_type_code: finance_mic === 'XSHG' ? 'MRI' : 'N225',
})

it('rolls through its rows of four, unless it is locked', async () => {
  const ticker = mount(QuoteIndexMarquee, {
    props: { indexArray: [...'abcdef'].map((name) => index(name)) },
  })
  // Strips blanks and the dashes of missing figures, so that only the names remain.
  const shown = () => ticker.text().replace(/[-\s]/g, '')
  // Six indices make a row of four and a row of two, and each stands for 5 seconds. After the
  // second the ticker is back at the first.
  for (const row of ['abcd', 'ef']) {
    expect(shown()).toBe(row)
    await pass(5000)
  }
  await ticker.find('[aria-label=锁定]').trigger('click')
  // Five indices would roll on to a row with 'z' alone after 5 seconds; the lock keeps the first
  // four in view.
  await ticker.setProps({ indexArray: [...'vwxyz'].map((name) => index(name)) })
  await pass(5000)
  expect(shown()).toBe('vwxy')
})

it.each([
  ['XSHG', 'TRADE', '3010.00 10.00 0.33% 1264亿'],
  ['XSHG', 'STOPT', '-- -- -- --'],
  ['GL-N225', 'TRADE', '3010.00 10.00 0.33%'],
])('writes an index of %s in the state %s', async (market, trade_status, figures) => {
  const ticker = mount(QuoteIndexMarquee, { props: { indexArray: [index('a', market)] } })
  // With `useLiveRows` mocked no quotes arrive, so the test takes the callbacks that the ticker
  // handed over and plays the feed itself.
  const { rows, write, written } = useLiveRows.mock.calls[0]![0]
  // The prices are the same in each case, so the dashes of the second come from the trading state,
  // and the missing turnover of the third from the market.
  const prices = { last_px: 3010, preclose_px: 3000, px_change: 10, px_change_rate: 0.33 }
  write(rows()[0], {
    ...prices,
    business_balance: 1264e8,
    trade_status,
    hq_type_code: `${market}.MRI`,
  })
  // Writing to a row is followed by naming the rows written, as the feed would do it.
  written(new Set(rows()))
  await pass(0)
  expect(
    ticker
      .findAll('.entry span')
      .map((each) => each.text())
      .join(' '),
  ).toBe(figures)
})

const headline = (id: string) => ({ id, title: `题${id}`, publishDate: '2026-03-01 09:05' })
/**
 * Replaces the earlier behaviour of the mock, a rejection included.
 */
const answer = (ids: string) =>
  getMarquee.mockImplementation(async () => ({ data: [...ids].map(headline) }))

it('starts its line anew only for other headlines, and keeps them through a failure', async () => {
  const movement = { currentTime: 0 }
  // One shared object stands in for the running animation, so a restart can be seen by its time
  // going back to 0.
  HTMLElement.prototype.getAnimations = () => [movement as Animation]
  answer('ab')
  const ticker = mount(QuoteMarquee)
  await pass(0)
  // Any time other than 0 will do: it shows whether the line was left running.
  movement.currentTime = 7
  await pass(60_000)
  getMarquee.mockRejectedValue(new Error('No'))
  await pass(60_000)
  // The same two headlines came again and then a failure; neither touched the list or the
  // movement.
  expect([ticker.findAll('button').length, movement.currentTime]).toEqual([2, 7])
  answer('cab')
  await pass(60_000)
  // A third headline changes the list, so the line starts from 0.
  expect([ticker.findAll('button').length, movement.currentTime]).toEqual([3, 0])
})

it('leaves out what is no headline', async () => {
  // An empty item and one without a date are dropped, and the good one after them still appears.
  const data = [null, { ...headline('a'), publishDate: null }, headline('b')]
  getMarquee.mockResolvedValue({ data })
  const ticker = mount(QuoteMarquee)
  await pass(0)
  expect(ticker.findAll('button span').map((each) => each.text())).toEqual(['题b'])
})

it('rolls headlines one by one, but not under the pointer', async () => {
  answer('abc')
  // An amount of 2 cuts off the third headline, so the line goes from 题b back to 题a and not on to
  // 题c.
  const transmitInfo = { direction: 'up', time: 1, speed: 'other', amount: 2 } as const
  const ticker = mount(QuoteMarquee, { props: { transmitInfo } })
  await pass(3000)
  expect(ticker.text()).toContain('题b')
  await pass(3000)
  // Without the pointer the next 3 seconds would bring 题b again.
  await ticker.trigger('pointerenter')
  await pass(3000)
  expect(ticker.text()).toContain('题a')
})

it.each([
  ['2026-03-02 08:00', '09:05'],
  ['2026-03-03 00:00', '03-01'],
])('at %s labels a headline %s', (now, label) =>
  expect(timeLabel('2026-03-01 09:05', dayjs(now))).toBe(label),
)

it.each([
  [
    { id: 'a&b' },
    'http://web/information/#/information/newsDetail/newsentity?id=a%26b&themeType=Black',
  ],
  [{ external: true, url: 'https://press.example/1' }, 'https://press.example/1'],
  [{ external: true, url: 'file:///etc/passwd' }, undefined],
  [{ external: true, url: 'javascript:alert("http://")' }, undefined],
])('opens the headline %j', (given, url) => {
  const serverList = { serverlist: [{ name: 'Web', value: 'http://web' }] }
  // A headline without its own site gets an address built from the 'Web' server and the theme,
  // which is why 'blue' appears as Black in the expected address.
  Object.assign(useRootStore(), { serverList, theme: 'blue' })
  openFromMarquee({ ...headline('a'), ...given })
  // Undefined here means that `openPage` was not called at all: an external address that is not a
  // web address opens nothing.
  expect(openPage.mock.calls[0]?.[0].url).toBe(url)
})
