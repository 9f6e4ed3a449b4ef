/*
 * Checks the texts and chart values that fund flow, company, bond and fund data are turned into.
 * Most cases pass small rows to pure functions and compare the written cells, with the dashes for
 * absent values as a recurring edge. The service module is mocked as an empty object, so nothing
 * here may call it.
 */
import { describe, expect, it, vi } from 'vitest'
import { latestLines, periodLines, traitsOf } from '../fund/performance'
import { quarterlyScales, scaleText } from '../fund/plots'
import { mayPublish } from '../fund/useFundTables'
import { dayBars, inWan, periodLines as flowPeriods, slicesOf } from '../fund_flow/flows'
import { earningsBars, indicatorLines, summaryLines } from '../fundamentals/company'
import { conversionLines, creationLines } from '../fundamentals/terms'
import type { Line } from './lines'

vi.mock('@/app_shell/zuf', () => ({ zuf: {} }))

/**
 * Keyed by name, so of two lines with the same name only the later one is seen.
 */
const texts = (lines: readonly Line[]) =>
  Object.fromEntries(lines.map(({ name, cells }) => [name, cells.map((one) => one.text).join(' ')]))

describe('fund flow', () => {
  // In minus out is `net` times 10,000, so a bar counted in 万 has the value `net` itself.
  const flow = (date: number, net: number) => ({
    date,
    super_grp: { turnover_in: net * 1e4 + 5e4, turnover_out: 5e4 },
  })
  const history = [21, 22, 23, 24, 25].map((day) => flow(20261200 + day, day))
  const shown = (...days: Parameters<typeof dayBars>) =>
    dayBars(...days).map(({ label, value }) => label && `${label}=${value}`)

  it('counts every amount in 万', () => {
    // -12.3456 goes down to -13, not to -12, while 987.5 is less than one 万 and keeps two
    // decimals.
    expect([123_456, -123_456, 987.5, 0].map(inWan)).toEqual(['12', '-13', '0.10', '0'])
    const sums = { ext_data5_grp: { main_net_in: 2e4, main_net_in_rate: 12.345 } }
    expect(texts(flowPeriods(sums))).toMatchObject({ 5: '2 12.35', 10: '-- --' })
  })

  it('puts a push in the place of its own day, and of no other', () => {
    // There are five places, and slice(3) shows the last two. A push of the 25th replaces that
    // day's bar; one of the 28th comes behind it and moves the others along.
    expect(shown(history, flow(20261225, 7)).slice(3)).toEqual(['12-24=24', '12-25=7'])
    expect(shown(history, flow(20261228, 7)).slice(3)).toEqual(['12-25=25', '12-28=7'])
    expect(shown([], flow(20261228, -7))).toEqual(['', '', '', '', '12-28=-7'])
  })

  it('leaves a gap for a day without its amounts', () => {
    // The record without a date is dropped; the one without amounts keeps its label and has no
    // value.
    const damaged = [{ date: 20261223 }, {}, flow(20261224, 24)]
    expect(shown(damaged).slice(3)).toEqual(['12-23=undefined', '12-24=24'])
  })

  it('lets the small orders meet in the middle of the pie', () => {
    const names = slicesOf(history[0]).map(({ name }) => name[0])
    expect(names.join('')).toBe('超大中小小中大超')
  })
})

describe('fundamentals', () => {
  it('writes a summary', () => {
    // A ratio of 0 is written as dashes here, unlike a fund's change of 0 further down, which is a
    // figure.
    const lines = summaryLines({
      newestreportdate: '2024-09-30 00:00:00',
      netprofitnewest: 1_234_567_890,
      netprofitratio: 12.3456,
      netassetsnewest: 5000,
      netassetsratio: 0,
    })
    expect(texts(lines)).toMatchObject({
      财务数据: '2024Q3 同比增速',
      净利润: '12.35亿 12.35%',
      净资产: '5000.00 --',
    })
    // One distinct text over all lines shows that the heading falls back to dashes as well.
    expect(new Set(Object.values(texts(summaryLines({}))))).toEqual(new Set(['-- --']))
  })

  it('labels the years of earnings, also without any', () => {
    const labels = (row: object) => earningsBars({ ...row }, 2026).map((bar) => bar.label)
    // Without dates the given year is the first forecast, with three years of results before it.
    expect(labels({})).toEqual(['23A', '24A', '25A', '26E', '27E', '28E'])
    const row = { epsnewest: 1, epsnewesttime: 2024, forecastepsoneyear: null }
    // With dates, only the dated years appear, and 2025 keeps its place though its forecast is
    // null.
    expect(labels({ ...row, forecastepsoneyeartime: '2025' })).toEqual(['24A', '25E'])
  })

  it('has no cash ratio on the NEEQ', () => {
    expect(texts(indicatorLines(2, {}, 'XSHG'))).toHaveProperty('现金比率')
    expect(texts(indicatorLines(2, {}, 'NEEQ'))).not.toHaveProperty('现金比率')
  })

  // Worked for the first row, with the bond at 120: 100 / 10 * 11 = 110, then 120 / 110 - 1 =
  // 9.09% and 120 / 96 - 1 = 25%. Without a conversion price the first two are lost but the third
  // stands; a debt value of 0 must give dashes, not an infinite premium.
  it.each([
    [{ converttostockprice: 10, netdebtvalue: 96 }, 11, ['110.0000', '9.09%', '25.00%']],
    [{ netdebtvalue: 96 }, 11, ['--', '--', '25.00%']],
    [{ converttostockprice: 10, netdebtvalue: 0 }, NaN, ['--', '--', '--']],
  ])('values a convertible bond of %o at a share price of %d', (terms, share, expected) => {
    const lines = texts(conversionLines(terms, { bond: 120, share }))
    expect([lines.转股价值, lines.转股溢价率, lines.纯债溢价率]).toEqual(expected)
  })

  it('names markets and permissions', () => {
    const markets = ['上交所', '深交所', '北交所', null]
    const named = markets.map((market) => texts(conversionLines({ market })).交易市场)
    expect(named).toEqual(['上海', '深圳', '北交所', '--'])
    const permission = (purchaseandredemption: number) =>
      texts(creationLines({ purchaseandredemption }))['是否允许申购、赎回']
    // 7 has no text of its own and gives dashes instead of the bare number.
    expect([3, 7].map(permission)).toEqual(['只允许赎回', '--'])
  })
})

describe('the profile of a fund', () => {
  it('writes risks, changes and ranks', () => {
    // The ending 风险 is added only where the value lacks it.
    const risks = ['中', '低风险', null].map((risk) => traitsOf({ risk })[0])
    expect(risks).toEqual(['中风险', '低风险', '--'])
    expect(texts(periodLines({ monthupanddown: 0, monthranking: '3/9' }))).toMatchObject({
      近一月: '0% (3/9)',
      近三月: '-- (--)',
    })
    expect(texts(latestLines({ profit: 0.41 }, true)).万份收益).toBe('0.4100')
  })

  it('orders quarters by their dates', () => {
    // Compared as plain text, 2024/12/31 would come before 2024/9/30, so sorting the strings would
    // fail here.
    const rows = [
      { quarterlydate: '2024/12/31', quarterlyscale: 123_456_789_012 },
      { quarterlydate: '2024/9/30', quarterlyscale: 9_876_543_210 },
    ]
    // In units of 1e8 the scales are 98.77 and 1234.57; the larger one loses its decimals.
    const bars = quarterlyScales(rows, 1e8).map(([label, scale]) => `${label} ${scaleText(scale)}`)
    expect(bars).toEqual(['24Q3 98.8', '24Q4 1235'])
  })

  it('is refreshed outside the trading hours of China', () => {
    // The offset fixes the instant, whatever the time zone of the machine. 09:30 itself is still
    // due, 09:35 no longer.
    const due = ['09:30', '09:35', '14:59', '15:05'].map((time) =>
      mayPublish(new Date(`2026-12-25T${time}+08:00`)),
    )
    expect(due).toEqual([true, false, false, true])
  })
})
