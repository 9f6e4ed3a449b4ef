/*
 * Checks lists of news and bulletins from one stopped market that the tests share: what their
 * titles speak of, how their times are written, and that an id leads back to its title. One test
 * moves the shared clock and has to put it back.
 */
import { expect, it } from 'vitest'
import { stoppedMarket } from '../testing/market'
import { listNews, titleOf } from './news'

const { source } = stoppedMarket({ date: 20261225 })

it.each([
  ['news', { categoryCode: 'material_stock_hs' }, /行业/],
  ['news', { categoryCode: 'material_stock_hk' }, /南向资金/],
  ['news', { categoryCode: 'material_future_global' }, /黄金/],
  ['news', { categoryCode: 'material_foreign_centralbank' }, /美联储/],
  ['bulletin', { categoryId: 20073 }, /付息公告/],
] as const)('writes %s of %o about its own market', (kind, category, word) => {
  const items = listNews(source, kind)({ ...category, pageSize: 50 }).data.dataList
  const titles = items.map(({ title }) => title)
  expect(titles.join()).toMatch(word)
  expect(new Set(titles).size).toBe(50)
  expect(items.map(({ id }) => titleOf(source, id))).toEqual(titles)
  expect(items[0]!.publishDate).toMatch(/^1[1-4]:\d\d:\d\d$/)
  // Category news comes every 21 desk minutes, so 50 items span about 1030, more than the 1020 of
  // a day: the last one shows a date, not a time.
  expect(items.at(-1)!.publishDate).toMatch(/^2026-12-\d\d$/)
})

it('has a future in the news of its market, and no board that meets', () => {
  const titles = (kind: 'news' | 'bulletin', gilCode: string) =>
    listNews(source, kind)({ gilCode }).data.dataList.map(({ title }) => title)
  const { gilCode, name } = source.market.universe.find('T9888.CCFX')!
  expect(titles('news', gilCode)).toHaveLength(20)
  expect(titles('news', gilCode).join()).not.toContain(name)
  // Securities other than shares get a column for news only, so bulletins come back empty.
  expect(titles('bulletin', gilCode)).toEqual([])
  expect(titles('bulletin', '600519.SH').join()).toContain('贵州茅台')
})

it('calls a company that is new on the exchange by its name', () => {
  // Mainland exchanges put an N before the name on a share's first day; slice(1) takes it off.
  const newest = source.market.universe.all.find(({ name }) => /^N\p{Script=Han}/u.test(name))!
  const [first] = listNews(source, 'news')({ gilCode: newest.gilCode }).data.dataList
  expect(first!.title).toContain(newest.name.slice(1))
  expect(first!.title).not.toContain(newest.name)
})

it('is written in office hours', () => {
  const hoursOf = (kind: 'news' | 'bulletin') =>
    listNews(source, kind)({ pageSize: 500 }).data.dataList.map(({ publishDate }) => publishDate)
  for (const time of hoursOf('news')) expect(time.slice(11)).toMatch(/^(0[6-9]|1\d|2[0-3]):/)
  // Sunday is 0 and Saturday 6, the two days that 6 divides.
  const weekends = hoursOf('bulletin').filter(
    (time) => new Date(time.slice(0, 10)).getUTCDay() % 6 === 0,
  )
  expect(weekends).toEqual([])
})

it('comes at the time that it bears', () => {
  const { clock } = source.market
  const noon = clock.now()
  const look = () => listNews(source, 'news')({ gilCode: '600519.SH' }).data.dataList
  const seen = new Set(look().map(({ id }) => id))
  const late: string[] = []
  for (let minute = 10; minute <= 600; minute += 10) {
    clock.set(noon + minute * 60_000)
    const before = new Date(clock.now() - 600_000).toISOString().slice(11, 19)
    for (const { id, publishDate } of look())
      if (!seen.has(id) && seen.add(id) && publishDate < before) late.push(publishDate)
  }
  clock.set(noon)
  expect(late).toEqual([])
})
