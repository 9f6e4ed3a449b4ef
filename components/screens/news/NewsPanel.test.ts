// @vitest-environment happy-dom
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h, ref } from 'vue'
import { getCurrentDate } from '@/app_shell/utils/dateUtils'
import type { QuoteTableData } from '@/components/common/table/quoteTable'
import { provideViewActivity } from '@/components/common/viewActivity'
import { BondNewsQuote, FundNewsQuote, HuShenNewsQuote, type NewsDescription } from './members'
import NewsPanel from './NewsPanel.vue'

/**
 * `vi.mock` factories are lifted above the imports, so the spies they hand out must be made in
 * `vi.hoisted`, or they would not exist yet when a factory runs.
 */
const calls = vi.hoisted(() => ({
  stockNewsInfo: vi.fn(),
  noticeInfo: vi.fn(),
  stockCalendar: vi.fn(),
  bondCalendar: vi.fn(),
  openPage: vi.fn(),
  openMessageBox: vi.fn(),
  trackNewsTitleClick: vi.fn(),
  track: vi.fn(),
  log: vi.fn(),
}))
// The spies stand at the paths that the code under test calls, such as
// `zuf.api.fin.news[operation]` in `loadList`.
vi.mock('@/app_shell/zuf', () => {
  const { stockNewsInfo, noticeInfo, stockCalendar, bondCalendar, openPage, track, log } = calls
  const news = { stockNewsInfo, noticeInfo, stockCalendar, bondCalendar }
  const api = { fin: { news }, platform: { openPage }, sa: { track }, logger: { log } }
  return { zuf: fakeZuf({ api }) }
})
vi.mock('@/app_shell/tracking/usageTracker', () => ({ usageTracker: calls }))
vi.mock('@/components/common/dialogs/boxes', () => calls)
vi.mock('@/app_shell/store/root', () => ({
  useRootStore: () => ({
    theme: 'white',
    webServerObject: { newsLink: 'http://web/news', noticeLink: 'http://web/notice' },
  }),
}))

/**
 * The envelope that `loadList` accepts: status 200, with the records under `data.dataList`.
 */
const listing = (...dataList: object[]) => ({ code: 200, data: { dataList } })
/**
 * The `&` in the id shows whether addresses are encoded, and the seconds in the time whether they
 * are cut.
 */
const headline = { id: '1&2', title: '甲', publishDate: '10:31:05', infoSource: '快讯' }

/**
 * Mounts the panel inside a parent, because view activity is provided from above. The first load
 * has settled before this returns, so tests may read rows at once.
 */
async function show(news: NewsDescription) {
  const isActive = ref(true)
  const panel = mount({
    setup() {
      provideViewActivity(() => isActive.value)
      return () => h(NewsPanel, { news })
    },
  })
  const table = panel.getComponent({ name: 'QuoteTable' })
  await flushPromises()
  return {
    panel,
    table,
    isActive,
    // Reads the table's props anew at each call, so it shows the rows of the moment. A row becomes
    // its cell texts joined by `|`, in header order.
    rows() {
      const { header, cells } = table.props('quoteTable') as Required<QuoteTableData>
      return Array.from({ length: cells.rowCount }, (_, row) =>
        header.map((__, column) => cells.at(row, column)!.content).join('|'),
      )
    },
    choose: (tab: string) => panel.get(`[title=${tab}]`).trigger('click').then(flushPromises),
    async click(rowIndex: number) {
      // The table's click event carries the row itself, so the index is first turned into one by
      // `rowAt`.
      const { rowAt } = table.props('quoteTable') as QuoteTableData
      table.vm.$emit('click', { row: rowAt!(rowIndex) })
      await flushPromises()
    },
  }
}

// Unmounts each panel after its test, so that none goes on refreshing into the next one.
enableAutoUnmount(afterEach)
beforeEach(() => {
  setActivePinia(createPinia())
  // This forgets recorded calls but keeps what a spy answers; that is why the usual headline
  // answer is set again below.
  vi.clearAllMocks()
  // Only the interval functions are faked, for the refresh. Timeouts and `Date` stay real.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  calls.stockNewsInfo.mockResolvedValue(listing(headline))
})
afterEach(() => void vi.useRealTimers())

it('refreshes while it is seen, and keeps its rows through a bad answer', async () => {
  calls.stockNewsInfo.mockResolvedValue(
    listing(headline, { title: '乙', publishDate: '2023-06-01' }),
  )
  // `10:31:05` is shown as `10:31` and `2023-06-01` as `06-01`. The second item has no source, so
  // its last cell is empty.
  const { rows, isActive, table } = await show(FundNewsQuote)
  expect(rows()).toEqual(['10:31|甲|快讯', '06-01|乙|'])

  table.vm.$emit('update:firstIndex', 1)
  // Only the next load fails; the one after it gets the lasting answer again.
  calls.stockNewsInfo.mockResolvedValueOnce({ code: 500 })
  await vi.advanceTimersByTimeAsync(60_000)
  // The failed refresh must leave both the two rows and the scroll position alone.
  expect([rows().length, table.props('firstIndex')]).toEqual([2, 1])
  expect(JSON.stringify(calls.log.mock.calls)).toMatch(/新闻模块：FundNews参数:.*code：500/)
  await vi.advanceTimersByTimeAsync(60_000)

  isActive.value = false
  // Three periods pass while the panel is hidden and add no call. The three counted are the first
  // load and those at 60 and 120 seconds.
  await vi.advanceTimersByTimeAsync(180_000)
  expect(calls.stockNewsInfo).toHaveBeenCalledTimes(3)
  // Being seen again loads at once, without waiting for the next period, which makes the fourth
  // call.
  isActive.value = true
  await flushPromises()
  expect(calls.stockNewsInfo).toHaveBeenCalledTimes(4)
  expect(table.props('firstIndex')).toBe(0)
})

it('opens headlines and notices, but only addresses of the web', async () => {
  const external = (url: string) => ({ id: '3', external: true, url })
  // Row 0 opens by its id, row 1 by its own web address, and row 2 has a `file:` address that must
  // be refused.
  calls.stockNewsInfo.mockResolvedValue(
    listing(headline, external('https://press/1'), external('file:///etc/passwd')),
  )
  calls.noticeInfo.mockResolvedValue(listing({ id: '4', sourceName: 'a b' }))
  const { click, choose } = await show(BondNewsQuote)
  for (const row of [0, 1, 2]) await click(row)
  await choose('债券公告')
  await click(0)

  // Ids and source names are encoded: `1&2` becomes `1%262` and `a b` becomes `a%20b`. The titles
  // come from `opens` of each list's kind.
  expect(calls.openPage.mock.calls.map(([{ url, title }]) => `${title} ${url}`)).toEqual([
    '资讯 http://web/news/newsentity?id=1%262&themeType=White',
    '资讯 https://press/1',
    '公司公告 http://web/notice?id=4&type=a%20b&themeType=White',
  ])
  // Of the four clicks, only the one on the `file:` address brings up a message.
  expect(calls.openMessageBox).toHaveBeenCalledOnce()
  expect(calls.trackNewsTitleClick.mock.calls[0]).toEqual([
    { eventName: 'bondis_info_operate', operation_type: '债券新闻', news_title: '甲' },
  ])
})

it('lists the calendar by its sections, and opens nothing of it', async () => {
  const datas = [{ zqdm: '600000', zqjc: '浦发银行', nr: '停牌一天' }]
  // The key `new` has no label among the calendar's sections, so this row's type stays empty. Its
  // own date must win over today's, which the undated row gets.
  const dated = { datas: [{ ...datas[0], date: '2026-12-25' }] }
  calls.stockCalendar.mockResolvedValue({ code: 200, data: { div1_2: { datas }, new: dated } })
  const { rows, click, choose } = await show(HuShenNewsQuote)
  await choose('股市日历')
  const row = '600000|浦发银行|停牌一天|'
  expect(rows()).toEqual([`${getCurrentDate()}|${row}停牌信息`, `2026-12-25|${row}`])
  await click(0)
  expect(calls.openPage).not.toHaveBeenCalled()
  // The one event is the change of tab; the click on a calendar row adds none.
  expect(calls.track.mock.calls).toEqual([
    [{ eventName: 'hsis_info_operate', operation_type: '股市日历' }],
  ])
})

// The bond calendar is judged by its data, not by a status. `{}` has no data and fails that check,
// while `{ data: {} }` passes it, so its failure must arise when the records are read.
it.each([{}, { data: {} }])('says that a list failed for the answer %j', async (answer) => {
  calls.bondCalendar.mockResolvedValue(answer)
  const { rows, choose, panel } = await show(BondNewsQuote)
  await choose('债市日历')
  expect(rows()).toEqual([])
  expect(panel.text()).toContain('资讯未能加载')
})
