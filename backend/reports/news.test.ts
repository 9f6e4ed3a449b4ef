import { expect, it } from 'vitest'
import { stoppedMarket } from '../testing/market'
import { bondCalendar, economicCalendar, listNews, newShares, shareCalendar, titleOf } from './news'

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
  expect(items.at(-1)!.publishDate).toMatch(/^2026-12-\d\d$/)
})

it('has a future in the news of its market, and no board that meets', () => {
  const titles = (kind: 'news' | 'bulletin', gilCode: string) =>
    listNews(source, kind)({ gilCode }).data.dataList.map(({ title }) => title)
  const { gilCode, name } = source.market.universe.find('T9888.CCFX')!
  expect(titles('news', gilCode)).toHaveLength(20)
  expect(titles('news', gilCode).join()).not.toContain(name)
  expect(titles('bulletin', gilCode)).toEqual([])
  expect(titles('bulletin', '600519.SH').join()).toContain('贵州茅台')
})

it('names the sections and types of its calendars as the terminal reads them', () => {
  for (const key of Object.keys(shareCalendar(source)().data)) expect(key).toMatch(/^div\d/)
  const { data } = bondCalendar(source)({ pageSize: 9999 })
  expect(new Set(data.map(({ type }) => type))).toEqual(new Set(['付息', '评级', '登记']))
  const onWeekends = data.filter(({ date }) => new Date(date).getUTCDay() % 6 === 0)
  expect(onWeekends).toEqual([])
})

it('offers no share for subscription that is traded already', () => {
  const offered = newShares(source)().data.div1.flatMap(({ data }) => data)
  expect(offered).not.toEqual([])
  expect(offered.filter(({ zqdm }) => source.market.universe.find(`${zqdm}.XSHG`))).toEqual([])
})

it('publishes the figures whose time has come, and no others', () => {
  const published = economicCalendar(source)().data.filter(({ publishValue }) => publishValue)
  expect(published.map(({ time }) => time)).toEqual(['09:30', '09:30'])
})
