// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import type { FunctionData } from '@/contract/account'

const WEB = 'https://web.example'

/**
 * The id equals the code, which lets a menu entry further down refer to a function by functionId
 * 'RANKING'.
 */
const fn = (functionCode: string, functionCmd: string, more: Partial<FunctionData> = {}) => ({
  id: functionCode,
  functionCode,
  functionCmd,
  functionName: `name of ${functionCode}`,
  functionParam: '',
  ...more,
})

/**
 * The kind is part of the path, and the last two places are filled from the security and the
 * section that is asked for.
 */
const research = (code: string, kind: string) =>
  fn(code, '2001', { functionParam: `{$webserver}/#/thematic/${kind}/{$gilcode}/{$nodeid}` })

/**
 * These are the user's functions, as userInfo below reports them. Several share a functionCmd on
 * purpose: board and otherBoard have 10200, ranking and otherRanking 10201, so the tests can tell
 * one view from one function.
 */
const functions = {
  home: fn('HOME', '2010', { functionParam: '{$webserver}/home' }),
  board: fn('BOARD', '10200', { functionParam: '1' }),
  otherBoard: fn('BOARD2', '10200', { functionParam: '2' }),
  ranking: fn('RANKING', '10201'),
  otherRanking: fn('RANKING2', '10201'),
  similar: fn('SIMILAR', '10605'),
  watchList: fn('WATCH', '10101'),
  bank: fn('BANK', '10100', { functionParam: '600000.SH,000001.SZ' }),
  report: fn('REPORT', '2001', { functionParam: '{$webserver}/report?t={$user.token}' }),
  bonds: research('MBQ1000240', 'BONDF9'),
  convertibles: research('MBQ1000242', 'BONDF9Convertible'),
  stocks: research('MBQ1000200', 'JYF9'),
  portal: fn('PORTAL', '2001', { url: 'https://portal.example/' }),
  dataRight: fn('DATA5001', ''),
}

const updateStockCodeKey = vi.fn()
/**
 * Answers with the same security whatever code is asked for.
 */
const getSecurityByGilCode = vi.fn(async () => [security])
const security = {
  prod_code: '600519',
  finance_mic: 'XSHG',
  prod_name: '贵州茅台',
  gilcode: '600519.SH',
}
let token = ''

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    channel: { publish: () => undefined },
    api: {
      user: {
        // Built anew at each call, so a test that changes the token in between is answered with
        // the new one.
        userInfo: async () =>
          JSON.stringify({
            access_token: token,
            userInfo: { userId: '7' },
            authorities: { menus: [], functionDatas: Object.values(functions) },
          }),
      },
      client: { settings: { webDomains: [] } },
      tool: { getVersion: async () => '1' },
      os: { getSystemInfo: () => ({ platform: 'linux' }) },
      logger: { log: async () => undefined },
      sa: { track: async () => undefined },
      fin: {
        plate: {
          getSecurityByGilCode,
          // Turns a code such as 600519.XSHG into the security whose gilcode is 600519.SH.
          getGilcodeByHscode: async () => [security],
        },
      },
    },
  }),
}))

/**
 * These imports have to follow the constants above, which the mock factory reads as soon as the
 * mocked module is loaded.
 */
const { beginJump } = await import('@/app_shell/jumps/order')
const { useCommonStore } = await import('@/app_shell/store/common')
const { useRootStore } = await import('@/app_shell/store/root')
const { useShortcutKeyStore } = await import('@/app_shell/store/shortcutKey')
const { openFunction, openTab, tabList } = await import('..')

/**
 * The opening calls return nothing to wait for, so a short real pause lets their queue run empty.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 5))
const titles = () => tabList.tabConfig.names.map(({ name }) => name)
const selected = () => tabList.selected.value!

beforeEach(() => {
  setActivePinia(createPinia())
  // Gives {$webserver} in the function parameters its address.
  const serverlist = [{ name: 'Web', value: WEB }]
  Object.assign(useRootStore(), { serverList: { serverlist, rsakey: '' }, theme: 'white' })
  // Replaces the store's action, so showing a security leaves a recorded call and opens no tab.
  useCommonStore().updateStockCodeKey = updateStockCodeKey
  updateStockCodeKey.mockReset()
  // The tab list belongs to its module and would otherwise keep the tabs of the test before.
  tabList.clear()
  token = 'first'
})

// Each row holds a title, the functions opened one after the other, and the tab titles expected at
// the end. In the last row both bond functions end in one tab, while the stock function gets its
// own.
it.each([
  ['a function opens once', [functions.ranking, functions.ranking], ['name of RANKING']],
  [
    'others with the same view stand beside it',
    [functions.ranking, functions.otherRanking],
    ['name of RANKING', 'name of RANKING2'],
  ],
  ['boards share a tab and its title', [functions.board, functions.otherBoard], ['name of BOARD2']],
  [
    'all kinds of bonds share a tab',
    [functions.bonds, functions.convertibles, functions.stocks],
    ['F9-杭银转债 110079.SH', 'F9-浦发银行 600000.SH'],
  ],
])('%s', async (_, opened, shown) => {
  // Nothing is awaited between the calls: the queue alone has to keep them in order, and each must
  // see the tabs of those before it.
  for (const each of opened) openFunction(each)
  await settled()
  expect(titles()).toEqual(shown)
})

it('finds the view by its code alone, as the user left it', async () => {
  openFunction(functions.otherBoard)
  // The code alone leads to the open BOARD2 tab. The next request gives that tab a new title and
  // params, but its function stays.
  openTab({ code: '10200' })
  openTab({ code: '10200', name: '行业', params: { tab: 5 } })
  await settled()
  expect(selected()).toMatchObject({ functionCode: 'BOARD2', params: { tab: 5 } })
  expect(titles()).toEqual(['行业'])

  // Here the order is reversed: the tab opened by code already belongs to RANKING, the first of
  // the two functions with this view, so opening that function adds no second tab.
  openTab({ code: '10201' })
  openFunction(functions.ranking)
  openTab({ code: '10101', params: { groupId: 'x' } })
  await settled()
  expect(titles()).toEqual(['行业', 'name of RANKING', '自选股监控'])
  // The watch list does not take over the group 'x' from the request, and its title is not its
  // function's name either.
  expect(selected().params).toEqual({ groupId: 'default' })
})

it('leaves in front the tab that its user has gone on to', async () => {
  // Begun before the jump that the first openTab starts for itself, this one is the older of the
  // two. Its requests still open and rename their tab, but do not bring it to the front.
  const jump = beginJump()
  openTab({ code: '10201' })
  openTab({ code: '10100', jump })
  openTab({ code: '10100', name: '行情-贵州茅台', jump })
  await settled()
  expect([selected().code, titles()]).toEqual(['10201', ['name of RANKING', '行情-贵州茅台']])
})

it('leaves a board to what it was opened for last', async () => {
  // The board is opened with a newer jump than this one, so the params that arrive later with the
  // older jump are dropped.
  const jump = beginJump()
  openFunction(functions.board)
  openTab({ code: '10200', params: { tab: 5 }, jump })
  await settled()
  expect(selected()).toMatchObject({ functionCode: 'BOARD', params: undefined })
})

it('hands a new view the params of its menu entry, and similar K-lines their function', async () => {
  const entry = { id: 1, menuCnCaption: '排名', functionId: 'RANKING' }
  // The entry carries no function data, only the id of one. The second call finds the tab open and
  // leaves its params at tab 1.
  openFunction({ ...entry, params: { tab: 1 } })
  openFunction({ ...entry, params: { tab: 2 } })
  await settled()
  expect(selected().params).toEqual({ tab: 1 })

  openTab({ code: '10605' })
  await settled()
  // This view gets the whole function as its params, although the request named only a code.
  expect(selected()).toMatchObject({ functionCode: 'SIMILAR', params: functions.similar })
})

it('shows a security through the store, which then asks for the view', async () => {
  openFunction(functions.bank)
  await settled()
  // The function lists 600000.SH and 000001.SZ, yet 600519 arrives, because the mocked lookup
  // knows no other security.
  expect(updateStockCodeKey.mock.lastCall![0]).toMatchObject({ prod_code: '600519' })
  // No tab appears, since the view would be asked for by the store action that is mocked here.
  expect(titles()).toEqual([])
})

it('does not load a page again that is open, although the token has changed', async () => {
  openFunction(functions.report)
  await settled()
  token = 'second'
  openFunction(functions.report)
  await settled()
  // The address still has the first token: a changed address alone must not reload a page that the
  // user has open.
  expect(selected().url).toBe(`${WEB}/report?t=first`)
})

it('names research after the security that a page asks for, and remembers the way', async () => {
  openFunction(functions.stocks)
  // A target is looked up before the request joins the queue, so the call above is served first.
  // Its security fills the code in the address and its $nodeid the section, and the tab keeps both
  // stops in its history.
  openFunction(functions.stocks, { target: { $hscode: '600519.XSHG', $nodeid: 'news' } })
  await settled()
  expect(selected()).toMatchObject({
    name: 'F9-贵州茅台 600519.SH',
    url: `${WEB}/#/thematic/JYF9/600519.SH/news`,
    historyTabs: [{ name: 'F9-浦发银行 600000.SH' }, { name: 'F9-贵州茅台 600519.SH' }],
  })
})

it('opens research beside a quote on the section that a panel names', async () => {
  const material = { name: '贵州茅台', gilCode: '600519.SH', categoryCode: 'JYF9', nodeid: 'news' }
  // The code requested below is not among the user's functions. The material names the function,
  // the security and the section instead.
  useShortcutKeyStore().setDeepMaterial({ ...material, funcID: 'MBQ1000200' })
  // The quote has to be the selected tab first, because a request is read together with the tab in
  // view.
  openTab({ code: '10100' })
  openTab({ code: 'MBQ10002-F9' })
  await settled()
  expect(selected()).toMatchObject({
    url: `${WEB}/#/thematic/JYF9/600519.SH/news`,
    functionCode: 'MBQ1000200',
  })
})

it('names pages after their function; one that has none takes no right of the user', async () => {
  openFunction(functions.portal)
  // No function stands behind this address, so the tab gets the general title and no functionCode.
  openTab({ isThird: true, url: 'https://news.example/' })
  await settled()
  expect(titles()).toEqual(['name of PORTAL', '新标签页'])
  expect(selected().functionCode).toBeUndefined()
})

// A full web address gets the theme added, a blob address stays as it is, a relative path is put
// behind the server's address, and a script address opens no tab.
it.each([
  ['https://news.example/a', 'https://news.example/a?themeType=light'],
  ['blob:https://news.example/1', 'blob:https://news.example/1'],
  ['report/list', `${WEB}/report/list?themeType=light`],
  ['javascript:alert(1)', undefined],
])('opens the page %s', async (url, opened) => {
  // Takes the first place, so the page under test is expected at index 1.
  openFunction(functions.home)
  openTab({ isThird: true, url })
  await settled()
  expect(tabList.tabConfig.tabs[1]?.url).toBe(opened)
})

it.each([
  ['quotes', functions.bank, []],
  ['research', functions.stocks, ['F9-贵州茅台 600519.SH']],
])(
  'opens other tabs while a security is looked up for its %s, which then come behind',
  async (_, fn, found) => {
    let answer!: (found: (typeof security)[]) => void
    // The promise hands out its resolve function at once, so the test itself decides when the
    // lookup ends.
    getSecurityByGilCode.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
    openFunction(fn, { target: { $gilcode: '600519.SH' } })
    // Starts a newer jump than the lookup above, which is why the late result must not take the
    // front from it.
    openTab({ code: '10201' })
    await settled()
    // The lookup is still pending here, which proves that it does not hold up the queue.
    expect(titles()).toEqual(['name of RANKING'])
    answer([security])
    await settled()
    expect(titles()).toEqual(['name of RANKING', ...found])
    expect(selected().code).toBe('10201')
    // A quote goes to the store and adds no title, while research adds a tab and leaves the store
    // alone.
    expect(updateStockCodeKey).toHaveBeenCalledTimes(found.length ? 0 : 1)
  },
)

it('goes on after a request that fails', async () => {
  // Each turn of the queue ends in a catch, so a failure here does not reach the request behind
  // it.
  openTab({ code: 'unknown' })
  openTab({ code: '10201' })
  await settled()
  expect(titles()).toEqual(['name of RANKING'])
})
