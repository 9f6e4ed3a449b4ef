/*
 * Checks the jump field, the paging and the dates of the history under a fake clock. The paging
 * test holds back each request and answers them out of order, to prove that rows and page number
 * stay together.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { HistoryReply, Paging } from './history'

vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { logger: { log: () => undefined } } }) }))
const { createHistory, jumpTarget, shortDate } = await import('./history')

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

// An empty entry counts as 0 and leads to page 1. 2.5 and 03 lie within the range but are not
// written as page numbers, so they lead nowhere.
it.each([
  ['3', 5, 3],
  ['', 5, 1],
  ['0', 5, 1],
  ['-2', 5, 1],
  ['99', 5, 5],
  ['2.5', 5, undefined],
  ['03', 5, undefined],
  ['abc', 5, undefined],
  ['4', 0, 1],
])('jumps by "%s" among %i pages to %s', (entry, pages, target) => {
  expect(jumpTarget(entry, pages)).toBe(target)
})

it('never shows the rows of one page under the number of another', async () => {
  const asked: { pageNo: number; answer: (reply: HistoryReply) => void }[] = []
  const history = createHistory(
    ({ pageNo }: Paging) => new Promise((answer) => asked.push({ pageNo, answer })),
  )
  const settle = () => vi.advanceTimersByTimeAsync(1_000)
  // The only row carries the number of the page asked for as its id, so the two can be compared.
  // 90 notices make 5 pages of 20.
  async function answer(request: number, code = 200) {
    const { pageNo, answer } = asked[request]!
    answer({ code, data: { dataList: [{ id: pageNo, title: '' }], found: 90 } })
    await vi.advanceTimersByTimeAsync(0)
    return [history.page.pageNo, history.newsList.value[0]?.id, history.hasFailed.value]
  }

  history.refresh()
  await settle()
  expect(await answer(0)).toEqual([1, 1, false])

  history.step(1)
  expect(history.newsList.value).toEqual([])
  await settle()
  // Two quick steps lead from page 2 to 4 with one request; page 3 is never asked for.
  history.step(1)
  history.step(1)
  await settle()
  expect(asked.map(({ pageNo }) => pageNo)).toEqual([1, 2, 4])
  await answer(2)
  // The answer for page 2 comes after that for page 4 and must change nothing.
  expect(await answer(1)).toEqual([4, 4, false])

  history.resize(50)
  await settle()
  // The failed change of size goes back to page 4 with 20 rows.
  expect(await answer(3, 500)).toEqual([4, 4, true])
  expect(history.page.pageSize).toBe(20)
})

it('lists the good notices of an answer that has bad ones', async () => {
  const dataList = [
    { publishDate: '09:30:00' },
    null,
    { publishDate: null },
    { publishDate: '2026-03-04' },
  ]
  // The null entry is dropped, while the notice without a date stays with an empty one: four
  // entries give three rows.
  const history = createHistory(async () => ({ code: 200, data: { dataList, found: 4 } }) as never)
  history.refresh()
  await vi.advanceTimersByTimeAsync(1_000)
  const dates = history.newsList.value.map(({ publishDate }) => shortDate(publishDate))
  expect(dates).toEqual(['09:30', '', '03-04'])
})
