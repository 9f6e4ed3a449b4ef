// @vitest-environment happy-dom
import { beforeEach, expect, it } from 'vitest'
import { openBars } from '../../samples/barChart'
import { stubCanvas } from '../../samples/testCanvas'
import type { ChartOption, HttpRequest } from '../../types'
import { KLineInfoFactory } from './factories'
import { infoByBar } from './infoByBar'

beforeEach(() => void stubCanvas())

/** A chart with one layer, whose requests the test answers. */
function open(layer: string, more: Partial<ChartOption> = {}) {
  // Requests in the order they were sent. `answer` resolves the request's promise, which queues
  // the layer's handler ahead of the test's own `await`, so the records are filed when the test
  // goes on.
  const asked: (HttpRequest & { answer: (reply: unknown) => Promise<void> })[] = []
  const opened = openBars({
    KLine: { Info: [layer, 'unknown'] },
    HttpRequest: (request) =>
      new Promise((resolve) => asked.push({ ...request, answer: async (reply) => resolve(reply) })),
    ...more,
  })
  const marked = () => [...(opened.chart.mainPaint.InfoData?.keys() ?? [])]
  return { ...opened, asked, marked, records: () => opened.chart.ChartInfo[0]!.Data }
}

// `其他` is no periodic report and drops out; of the two that are left the last one counts, 4 and
// not 7. In the last row the number in `typeex` beats the annual report: 100 + 3.
it.each([
  [{}, 2],
  [{ type: ['半年度报告'] }, 5],
  [{ type: ['年度报告', '其他', '一季度报告'] }, 4],
  [{ type: ['年度报告'], typeex: [3] }, 103],
])('an announcement with %j has the type %d', async (entry, InfoType) => {
  const { asked, records } = open('AnnouncementInfo')
  expect(asked[0]!.Url).toBe('/cache/analyze/shszreportlist/600000.XSHG.json')
  await asked[0]!.answer({ report: [null, { releasedate: 20240603, title: '公告', ...entry }] })
  expect(records()).toEqual([{ Date: 20240603, Title: '公告', InfoType }])
})

it('takes the trade details of exactly one security, the newest first', async () => {
  const { asked, records, chart } = open('TradeDetail')
  const stockday = [
    { date: 20240603, tradedetail: [{ type: 1, typeexplain: '涨' }] },
    { date: 20240604, fweek: { week1: 2, week4: null } },
  ]
  // Two securities in one reply give no records, so RecvData returns early and Data stays the
  // empty array that RequestData has set.
  await asked[0]!.answer({ stock: [{ stockday }, { stockday }] })
  expect(records()).toEqual([])
  chart.ReqeustKLineInfoData()
  await asked[1]!.answer({ stock: [{ stockday }] })
  // Sorting turns the two days round. The null of `week4` leaves no key behind, and a day without
  // `tradedetail` gets an empty Detail.
  expect(records()!.map(({ ExtendData }) => ExtendData)).toEqual([
    { Detail: [], FWeek: { Week1: 2 } },
    { Detail: [{ Type: 1, TypeExplain: '涨' }] },
  ])
})

it("drops a security's marks with it, and its late reply too", async () => {
  const { asked, marked, facade, packet } = open('InvestorInfo')
  const on = (answerdate: number) => ({ list: [{ answerdate, question: '？' }] })
  await asked[0]!.answer(on(20240603))
  expect(marked()).toEqual(['20240603'])
  // Two changes of security send two requests. The first of them is answered when Data already
  // belongs to the second, so its reply is dropped.
  for (const symbol of ['600001.XSHG', '600002.XSHG']) facade.SetData({ ...packet, symbol })
  await asked[1]!.answer(on(20240604))
  expect(marked()).toEqual([])
  await asked[2]!.answer(on(20240605))
  expect(marked()).toEqual(['20240605'])
})

// The filter answers before RequestData goes on. That works because Data is replaced before the
// filter is asked.
it('sends nothing that the filter has taken', () => {
  const { asked, marked } = open('InvestorInfo', {
    NetworkFilter(request, answer) {
      Object.assign(request, { PreventDefault: request.Name === 'InvestorInfo::RequestData' })
      answer({ list: [{ answerdate: 20240603 }] })
    },
  })
  expect([asked, marked()]).toEqual([[], ['20240603']])
})

it('files an event under the week that it lies in, and under no minute', () => {
  // The 15th is after the last bar and is left out; the 8th is after the bar of the 7th and joins
  // the 14th.
  const records = [20240615, 20240614, 20240608].map((Date) => ({ Date, InfoType: 1 }))
  const weeks = [{ Date: 20240607 }, { Date: 20240614 }] as never
  expect([...infoByBar(records, weeks, 1)!]).toEqual([['20240614', { Data: records.slice(1) }]])
  expect(infoByBar(records, weeks, 4)).toBeNull()
})

// 250 is 150 above Category, out of its range of 0 to 100, and falls back to the announcement like
// 0 does. 100 is category 0, the first icon of the library.
it.each([
  [0, '#f5a521'],
  [250, '#f5a521'],
  [7, '#ed7520'],
  [10, '#b22626'],
  [100, '#f39f7c'],
])('the type %d is marked in %s', (type, color) =>
  expect(KLineInfoFactory.GetIconFont(type).Color).toBe(color),
)
