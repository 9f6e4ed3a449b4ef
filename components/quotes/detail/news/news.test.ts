/*
 * Checks how news is loaded, opened, dated and stepped through by keys, with the platform, the
 * stores and the message box replaced by fakes. The fakes share one object of spies, and most
 * tests judge by which spy was called, since `openNews` catches its failures and would not reject.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { dateText, newsTabs } from './kinds'
import { loadNews } from './loadNews'
import { windowAfter } from './newsMoves'
import { openNews } from './openNews'

/**
 * Hoisted because the mock factories run before the module's own constants exist.
 */
const calls = vi.hoisted(() => ({
  openPage: vi.fn(),
  openExternal: vi.fn(),
  openMessageBox: vi.fn(),
  stockNewsInfo: vi.fn(),
  // A plain function, so clearing the spies leaves it alone; only the code "open" may read a
  // report.
  checkReportShow: async ({ orgCode }: { orgCode: string }) => ({
    code: 200,
    data: { isWhitelist: orgCode === 'open', citicsResearchUrl: 'https://broker/1' },
  }),
}))
vi.mock('@/app_shell/zuf', () => {
  const { openPage, openExternal, stockNewsInfo, checkReportShow } = calls
  const api = {
    platform: { openPage },
    tool: { openExternal },
    fin: { news: { stockNewsInfo, checkReportShow } },
    user: { userInfo: async () => null },
    sa: { track: vi.fn() },
  }
  return { zuf: fakeZuf({ api }) }
})
vi.mock('@/components/common/dialogs/boxes', () => calls)
// Answers without a `gilCode`, which makes `loadNews` return early.
vi.mock('@/app_shell/jumps/f9', () => ({ getGilCodeMap: async () => ({}) }))
vi.mock('@/app_shell/store/root', () => ({
  useRootStore: () => ({ theme: 'blue', webServerObject: { noticeLink: 'http://web/#/notice' } }),
}))

const share = { prod_code: '600000', finance_mic: 'XSHG', hq_type_code: '', prod_name: '浦发银行' }

beforeEach(() => void vi.clearAllMocks())

it('shows no news of the market for a security that the service does not know', async () => {
  expect(await loadNews(share, newsTabs[0]!.params)).toEqual([])
  expect(calls.stockNewsInfo).not.toHaveBeenCalled()
})

it('opens a notice with its fields encoded', async () => {
  await openNews({ id: '1&x=2', sourceName: 'a b' }, 'notice', share)
  // Unencoded, the "&" in the id would end it and add a field `x`. The theme "blue" gives "Black",
  // as everything but "white" does.
  expect(calls.openPage.mock.calls[0]![0]).toMatchObject({
    url: 'http://web/#/notice?id=1%26x%3D2&type=a%20b&themeType=Black',
    title: '公司公告-600000[浦发银行]',
    isOpen: true,
  })
})

// The file address is refused because only http and https pass; the closed report because its
// broker does not list the reader.
it.each([
  ['news', { external: true, url: 'https://press/1' }, 'openPage'],
  ['news', { external: true, url: 'file:///etc/passwd' }, 'openMessageBox'],
  ['report', { source: 'BR', orgCode: 'open' }, 'openExternal'],
  ['report', { source: 'BR', orgCode: 'closed' }, 'openMessageBox'],
] as const)('answers a click on %s %o with %s', async (kind, item, expected) => {
  await openNews({ id: '1', ...item }, kind, share)
  const ways = ['openPage', 'openExternal', 'openMessageBox'] as const
  // Compares the whole list of ways used, so a second window or box beside the expected one fails
  // too.
  expect(ways.filter((way) => calls[way].mock.calls.length)).toEqual([expected])
})

it('writes times, and dates with a year for reports only', () => {
  const text = (publishDate: string, kind: 'news' | 'report') =>
    dateText({ id: '', publishDate }, kind)
  expect(text('09:35:12', 'report')).toBe('09:35')
  expect([text('2024-05-06', 'news'), text('2024-05-06', 'report')]).toEqual([
    '05-06',
    '2024-05-06',
  ])
})

// Each pair is first row and selection, with 8 rows in sight of 20, so the first row can be 12 at
// most. From [4, 11] the selection is on the last row in sight, and PageDown turns to 12 and 19.
// From [10, 17] it would reach 18 and 25, and is held to 12 and 19. From [0, 15] the selection is
// out of sight, and PageUp brings it back at 15 - 8 + 1 = 8.
it.each([
  ['PageDown', [4, -1], [4, 4]],
  ['PageDown', [4, 5], [4, 11]],
  ['PageDown', [4, 11], [12, 19]],
  ['PageDown', [10, 17], [12, 19]],
  ['PageDown', [10, 2], [2, 9]],
  ['PageUp', [10, 12], [10, 10]],
  ['PageUp', [4, 4], [0, 0]],
  ['PageUp', [0, 15], [8, 8]],
  ['ArrowUp', [4, -1], [0, -1]],
  ['ArrowUp', [4, 4], [3, 3]],
  ['ArrowDown', [4, -1], [0, 0]],
  ['ArrowDown', [4, 11], [5, 12]],
  ['ArrowDown', [0, 19], [0, 19]],
])('%s leads from first row and selection %j to %j', (key, [first, selected], expected) => {
  const next = windowAfter(key, { first: first!, selected: selected!, count: 8, total: 20 })!
  expect([next.first, next.selected]).toEqual(expected)
})
