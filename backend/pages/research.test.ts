/*
 * Checks the research content as a reader sees it, in a market stopped on 2026-10-14. `textOf`
 * turns the HTML into one line of words, and the tests match patterns that run across headings and
 * table cells. So they depend on the order of the sections and of the columns.
 */
import { expect, it } from 'vitest'
import { unitOf } from '../market/history/closes'
import { listingIndex } from '../market/history/tradedDays'
import { dayOfDate } from '../market/time/calendar'
import { stoppedMarket } from '../testing/market'
import { researchContent } from './research'

const { source } = stoppedMarket({ date: 20261014 })
/**
 * A run of tags and blanks becomes one space, so two neighbouring cells with 1.20 and 1.30 read as
 * "1.20 1.30".
 */
const textOf = (code: string) => researchContent(source, { code }).replace(/(<[^>]*>|\s)+/g, ' ')

it.each([
  ['600000.SH', /浦发银行 .*所属行业 银行 .*公告 浦发银行/],
  // The market lists none of these.
  ['019633.SH', /20国债07 .*票面利率 \d\.\d\d% .*到期日期 20\d\d-/],
  ['110079.SH', /杭银转债 .*票面利率/],
  ['430047.BJ', /诺丝兰德 .*每股收益/],
  ['430003.NQ', /北京时代 .*每股收益/],
  ['120303.SH', /03三峡债 .*票面利率/],
  ['119461.SZ', /顺丰01优 .*票面利率/],
])('tells what %s is, and its last days', (code, facts) => {
  expect(textOf(code)).toMatch(facts)
  expect(textOf(code)).toMatch(/涨幅 2026-\d\d-\d\d( [\d.]+){4} -?[\d.]+%/)
})

it('has listed no share on a weekend', () => {
  const days = source.market.universe
    .ofMarket('XSHG.ESA.M')
    .slice(0, 14)
    .map(({ gilCode }) => /上市日期 (\S+)/.exec(textOf(gilCode))![1]!)
  // A date without a time is parsed as midnight UTC, so the weekday must be read in UTC as well.
  expect(days.filter((day) => [0, 6].includes(new Date(day).getUTCDay()))).toEqual([])
})

it('has the net values of an open-end fund until yesterday, and the income of one of cash', () => {
  // The back references demand that the value and the rate beside the name return in the row of
  // 2026-10-13, the day before the stopped date.
  expect(textOf('000011.OF')).toMatch(
    /^ 华夏大盘精选混合 000011.OF (\S+) ([\d.]+) [+-]?([\d.]+%) .*基金公司 华夏基金管理有限公司 成立日期 .*涨幅 2026-10-13 \2 -?\3 /,
  )
  const cash = source.market.universe.ofMarket('QPLRVT').find(({ fund }) => fund?.income)!
  expect(textOf(cash.gilCode)).toMatch(/七日年化 万份收益 2026-10-13 1\.\d{3}% 0\.\d{4} /)
})

it('says one change of today, above its last days and among them', () => {
  // The second capture repeats over four prices, so it is skipped, and the last one is the rate of
  // the first row, which is today's.
  const [, above, , today] = textOf('CU2702.SHF').match(
    / [+-]?([\d.]+%) 概况 .*涨幅 2026-\d\d-\d\d( [\d.]+){4} -?([\d.]+%)/,
  )!
  expect(today).toBe(above)
})

it('gives an index no notices of a company, and an unknown code nothing', () => {
  expect(textOf('000300.SH')).not.toContain('公告')
  expect(textOf('999999.XX')).toContain('没有找到')
})

it('has no prices of a bond from before its first day', () => {
  const { bars, market } = source
  const young = market.universe
    .ofMarket('XSHG.D.GBF')
    .find(({ listed }) => listed > dayOfDate(20261001))!
  const first = listingIndex(young)
  expect(
    textOf(young.gilCode)
      .split('涨幅 ')[1]!
      .match(/\d{4}-\d\d-\d\d/g)!.length,
  ).toBeLessThan(8)
  // It was issued at par.
  expect(bars.dayBar(young, first)!.previous / unitOf(young)).toBe(100)
})
