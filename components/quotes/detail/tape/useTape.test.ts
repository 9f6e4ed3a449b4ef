/*
 * Drives `useTape` without a server: the mocked `usePanelQuotes` hands its options to `live`,
 * through which a test starts subscriptions and pushes quotes, while a `page` function answers for
 * the history. A subscription has to come before a push, since rows are only made for a day that
 * has been opened. Opening a day doesn't wait for its history, so fake timers are advanced to let
 * pages and retries arrive. Where a source has a `timeOf`, a history that ends before the first
 * quote is asked for again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref, type EffectScope } from 'vue'
import type { SnapshotRecord } from '@/contract/security'
import type { LiveQuotesOptions } from '@/market_data/live/useLiveQuotes'
import { asTick, type Tick, tickOverlap } from './ticks'

let live: LiveQuotesOptions<SnapshotRecord>
// Vitest lifts this call above the imports, so `live` may only be touched when `useTape` calls the
// function, not while the factory runs.
vi.mock('../usePanelQuotes', () => ({
  usePanelQuotes(_: unknown, options: typeof live) {
    live = options
    return { last: () => undefined, restart() {} }
  },
}))
const { useTape } = await import('./useTape')

let scope: EffectScope
let subscription: AbortController
beforeEach(() => {
  vi.useFakeTimers()
  scope = effectScope()
})
afterEach(() => {
  // Ends the watchers that `useTape` has set up, so that no tape reacts to a later test.
  scope.stop()
  vi.useRealTimers()
})

const quote = (data_timestamp: number) => ({ data_timestamp }) as SnapshotRecord

const day = { date: 20261225 }
// `day.date` is read at each call, so a test can turn the day by raising it.
vi.mock('@/market_data/caches/presentDay', () => ({ presentDayOf: () => day.date }))

/** A tape whose rows are times, of a server that a test answers for. */
function openTape(page: (newer: number, size: number) => Promise<number[]>) {
  const key = ref('600000.XSHG')
  // Without `timeOf`, a page that has been answered is not asked for again within its
  // subscription.
  const source = { page, read: (each: SnapshotRecord) => each.data_timestamp, orderOf: Number }
  const tape = scope.run(() => useTape({ key: () => key.value, pageSize: 3, open: () => source }))!
  return { key, tape }
}

async function subscribe(first: number) {
  // A new subscription replaces the one before: what still arrives for the aborted signal is
  // dropped. `load` resolves before the history is there.
  subscription?.abort()
  subscription = new AbortController()
  await live.load!(quote(first), subscription.signal)
}
const push = (...times: number[]) => live.onQuotes!(times.map(quote), [])

test('live rows follow the history, and none stands there twice', async () => {
  let answer!: (rows: number[]) => void
  const { tape } = openTape(() => new Promise((resolve) => (answer = resolve)))
  await subscribe(3)
  push(3, 4)
  expect(tape.rows.value).toEqual([3, 4])
  // The page holds 3 itself, so of the two live rows only 4 stays behind it.
  answer([1, 2, 3])
  await vi.advanceTimersByTimeAsync(0)
  // This one is on its way while the server has it in the history already.
  push(3)
  push(5)
  expect(tape.rows.value).toEqual([1, 2, 3, 4, 5])
})

test('live rows stand there while history fails, and history follows by itself', async () => {
  const page = vi.fn().mockRejectedValueOnce(new Error('no answer')).mockResolvedValue([1, 2])
  const { tape } = openTape(page)
  await subscribe(3)
  push(3)
  await vi.advanceTimersByTimeAsync(0)
  expect([tape.rows.value, tape.failure.value]).toEqual([[3], 'failed'])
  await vi.advanceTimersByTimeAsync(1_000)
  expect([tape.rows.value, tape.failure.value]).toEqual([[1, 2, 3], undefined])
})

test('another security begins with an empty tape, whatever still arrives', async () => {
  const answers: ((rows: number[]) => void)[] = []
  const { key, tape } = openTape(() => new Promise((resolve) => answers.push(resolve)))
  await subscribe(3)
  push(3)
  key.value = '600519.XSHG'
  // The watcher that empties the tape runs with Vue's next flush, not at the assignment.
  await nextTick()
  expect(tape.rows.value).toEqual([])
  await subscribe(8)
  // This page belongs to the aborted subscription, so its rows must not show up beside the 7 of
  // the second one.
  answers[0]!([1, 2, 3])
  answers[1]!([7])
  await vi.advanceTimersByTimeAsync(0)
  expect(tape.rows.value).toEqual([7])
})

test('a security without quotes says so, until there is one', async () => {
  const { key, tape } = openTape(async () => [1])
  live.onSilent!('unknown')
  expect(tape.failure.value).toBe('unknown')
  await subscribe(3)
  expect(tape.failure.value).toBeUndefined()
  live.onSilent!('unknown')
  key.value = '600519.XSHG'
  await nextTick()
  expect(tape.failure.value).toBeUndefined()
})

test('a row that is a list stays one row', async () => {
  const read = ({ data_timestamp }: SnapshotRecord) => [data_timestamp!, 9]
  const source = { page: async () => [], read, orderOf: ([time]: number[]) => time! }
  const tape = scope.run(() => useTape({ key: () => 'any', pageSize: 3, open: () => source }))!
  await subscribe(3)
  push(3)
  // Rows are appended by spreading the list of them; spreading a row as well would leave 3 and 9
  // as two rows.
  expect(tape.rows.value).toEqual([[3, 9]])
})

/** The pages of a list that may grow. */
const pagesOf = (day: number[]) => (newer: number, size: number) =>
  Promise.resolve(day.slice(size < 0 ? 0 : -(newer + size), Math.max(0, day.length - newer)))

// Pages are counted from the newest row of the server. That count is off when its list grows by
// nine rows while the tape gets two, and also when the tape holds seven rows that the list lacks.
test.each<[string, grown: number[], pushed: number[]]>([
  ['while nothing is traded', [], []],
  ['when trades have moved the pages on', [8, 8, 8, 8, 8, 8, 8, 8, 9], [8, 9]],
  ['when quotes made rows that the server does not list', [], [8, 9, 10, 11, 12, 13, 14]],
])('older pages keep every deal of a border second once, %s', async (_, grown, pushed) => {
  // The five deals at 4 are more than a page of three, and the first page, [6, 6, 7], cuts the
  // deals at 6 apart. Dropping rows by their time alone would lose some.
  const before = [1, 2, 2, 3, 4, 4, 4, 4, 4, 5, 6, 6, 6, 7]
  const day = [...before]
  const { tape } = openTape(pagesOf(day))
  await subscribe(7)
  await vi.advanceTimersByTimeAsync(0)
  day.push(...grown)
  push(...pushed)
  // `loadOlder` answers how many rows it added, so the loop ends at the first 0.
  while (await tape.loadOlder());
  expect(tape.rows.value).toEqual([...before, ...pushed])
})

test('an older page that fails is said so, and asked for again', async () => {
  const page = vi.fn(pagesOf([1, 2, 3, 4, 5]))
  const { tape } = openTape(page)
  await subscribe(5)
  await vi.advanceTimersByTimeAsync(0)
  page.mockRejectedValueOnce(new Error('no answer'))
  const added = tape.loadOlder()
  await vi.advanceTimersByTimeAsync(0)
  // `added` is still pending here: the failure is shown at once, the rows stay, and the promise
  // settles only with the retry.
  expect([tape.rows.value, tape.failure.value]).toEqual([[3, 4, 5], 'failed'])
  await vi.advanceTimersByTimeAsync(1_000)
  expect([await added, tape.failure.value]).toEqual([2, undefined])
})

test('what is pushed while the whole day loads stands behind it', async () => {
  const { tape } = openTape(pagesOf([1, 2, 3, 4, 5]))
  await subscribe(5)
  await vi.advanceTimersByTimeAsync(0)
  const read = tape.readAll()
  // The page was cut when `readAll` was called, so it ends at 5, and 6 is added from the live
  // rows. Reading leaves the tape as it is; only `loadAll` changes its rows.
  push(6)
  expect(await read).toEqual([1, 2, 3, 4, 5, 6])
  expect(tape.rows.value).toEqual([3, 4, 5, 6])
  await tape.loadAll()
  expect(tape.rows.value).toEqual([1, 2, 3, 4, 5, 6])
})

test('a day that is loaded once more keeps its rows, also the older ones; another day does not', async () => {
  const ticks = [1, 2, 3, 4, 5]
  let answer = Promise.resolve<void>(undefined)
  // Every page waits for `answer` and is cut from `ticks` only then, so a test can hold a page
  // back.
  const { tape } = openTape((newer, size) => answer.then(() => pagesOf(ticks)(newer, size)))
  await subscribe(5)
  await vi.advanceTimersByTimeAsync(0)
  await tape.loadOlder()
  push(6)
  const all = [1, 2, 3, 4, 5, 6]
  expect(tape.rows.value).toEqual(all)

  // This server does not know the last one yet.
  let send!: () => void
  answer = new Promise((resolve) => (send = resolve))
  await subscribe(6)
  // The date is the same, so the rows stay, and new quotes are checked against them even before
  // the history answers: 6 is held already.
  push(6)
  expect(tape.rows.value).toEqual(all)
  send()
  await vi.advanceTimersByTimeAsync(0)
  expect(tape.rows.value).toEqual(all)

  // Many have come while the connection was gone.
  ticks.push(6, 7, 8, 9, 10)
  // The page [8, 9, 10] begins after 6, where the tape ended, so something may be missing between
  // them. The tape begins anew instead of hiding the hole.
  await subscribe(10)
  await vi.advanceTimersByTimeAsync(0)
  expect(tape.rows.value).toEqual([8, 9, 10])

  // Another date empties the tape at once, before any page has come.
  day.date++
  ticks.length = 0
  await subscribe(1)
  expect(tape.rows.value).toEqual([])
})

test('older pages can still be asked for after one was lost with its connection', async () => {
  const page = vi.fn(pagesOf([1, 2, 3, 4, 5, 6, 7]))
  const { tape } = openTape(page)
  await subscribe(7)
  await vi.advanceTimersByTimeAsync(0)
  // This page never settles, so its call can't end the paging itself. The next subscription has to
  // do so, or `loadOlder` would answer 0 from then on.
  page.mockReturnValueOnce(new Promise(() => {}))
  void tape.loadOlder()
  expect(await tape.loadOlder(), 'while one is on its way').toBe(0)
  await subscribe(7)
  await vi.advanceTimersByTimeAsync(0)
  while (await tape.loadOlder());
  expect(tape.rows.value).toEqual([1, 2, 3, 4, 5, 6, 7])
})

/** A tape whose rows are times of the day (HHMMSS), which a history may be behind. */
function openClockTape(
  page: (newer: number, size: number) => Promise<number[]>,
  orderOf: (time: number) => number = Number,
) {
  const read = ({ data_timestamp }: SnapshotRecord) => Math.floor(data_timestamp! / 1_000)
  // `timeOf` switches on the comparison with the first quote, and with it the later pages.
  const source = { page, read, orderOf, timeOf: Number }
  return scope.run(() => useTape({ key: () => 'any', pageSize: 3, open: () => source }))!
}

test.each([
  ['minutes', 100_300, [100_130, 100_259]],
  ['seconds', 100_020, [100_009, 100_018]],
  ['a night', 90_020, [90_003, 90_015], 225_959],
])(
  'a history that ends %s before a quote is asked for again',
  async (_, first, missing, end = 100_001) => {
    const ticks = [end]
    // Times of the evening are ordered below zero: 225959 becomes -14041 and so comes before
    // 90003. By the clock it stands 36 021 seconds before the quote at 09:00:20, not after it.
    const tape = openClockTape(
      async () => [...ticks],
      (time) => (time > 200_000 ? time - 240_000 : time),
    )
    await subscribe(first * 1_000)
    push((first + 3) * 1_000)
    await vi.advanceTimersByTimeAsync(1_000)
    expect(tape.rows.value).toEqual([end, first + 3])
    ticks.push(...missing)
    await vi.advanceTimersByTimeAsync(5_000)
    expect(tape.rows.value).toEqual([end, ...missing, first + 3])
  },
)

test('deals stand there once where the quotes that told them bear the times of later offers', async () => {
  const ticks = [95_958]
  const tape = openClockTape(async () => [...ticks])
  await subscribe(100_000_000)
  push(100_000_000, 100_004_000)
  await vi.advanceTimersByTimeAsync(4_000)
  // The quote at 10:00:04 told this deal of 10:00:03, so the page's row is not added beside it.
  // The row of 10:00:00 lies between the history and the next listed deal, where only the page
  // counts, and goes.
  ticks.push(100_003)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(tape.rows.value).toEqual([95_958, 100_004])
})

test('a deal that no quote tells, as that of an auction, comes with a later page', async () => {
  const ticks = [92_001]
  const tape = openClockTape(async () => [...ticks])
  await subscribe(92_400_000)
  await vi.advanceTimersByTimeAsync(4_000)
  // No live row stands at or after 09:25:00 yet, so nothing can have told this deal, and the
  // page's row is taken.
  ticks.push(92_500)
  await vi.advanceTimersByTimeAsync(600_000)
  push(93_001_000)
  expect(tape.rows.value).toEqual([92_001, 92_500, 93_001])
})

test('a later page that begins behind a hole leaves none', async () => {
  const ticks = [95_950, 95_952, 95_954, 95_956]
  const tape = openClockTape((newer, size) => pagesOf(ticks)(newer, size))
  await subscribe(100_000_000)
  push(100_001_000, 100_002_000, 100_003_000)
  await vi.advanceTimersByTimeAsync(4_000)
  // The newest three are now 100001 to 100003, while the history had reached 95956. 95958 lies in
  // between, so the tape begins anew with this page and the older ones can be loaded again.
  ticks.push(95_958, 100_001, 100_002, 100_003)
  await vi.advanceTimersByTimeAsync(600_000)
  while (await tape.loadOlder());
  expect(tape.rows.value).toEqual(ticks)
})

test('a day around the clock gets what its history lacked, also in its last hour', async () => {
  // The day begins at 08:00, so 80010 is its oldest row, yet by the clock it stands 1810 seconds
  // after the quote at 07:30. The page is therefore searched from its end for the rows up to the
  // quote.
  const ticks = [80_010, 71_000]
  const tape = openClockTape(
    async () => [...ticks],
    (time) => (time < 80_000 ? time + 240_000 : time),
  )
  await subscribe(73_000_000)
  await vi.advanceTimersByTimeAsync(4_000)
  ticks.push(72_500)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(tape.rows.value).toEqual([80_010, 71_000, 72_500])
})

test.each([
  ['the view was shown again before there was any history', [], () => subscribe(100_012_000)],
  ['the whole day was loaded meanwhile', [95_958, 100_010], (tape) => tape.loadAll()],
] as [string, number[], (tape: ReturnType<typeof openClockTape>) => Promise<unknown>][])(
  'a deal whose quote bears a later time stands there once, also where %s',
  async (_, known, interrupt) => {
    // The first page is empty in one case and holds only 95958 in the other. Either way it ends
    // before the first quote, so later pages are asked for.
    let ticks = known.slice(0, 1)
    const tape = openClockTape(async () => [...ticks])
    await subscribe(100_000_000)
    await vi.advanceTimersByTimeAsync(0)
    push(100_011_000)
    ticks = known
    // Subscribing again must not take the live row of 10:00:11 for history, and loading the whole
    // day moves the reach to 10:00:10. In both cases the later page can still replace that row by
    // the deal at 10:00:10.
    await interrupt(tape)
    push(100_020_000)
    ticks = [95_958, 100_010, 100_020]
    await vi.advanceTimersByTimeAsync(600_000)
    expect(tape.rows.value).toEqual(ticks)
  },
)

test('older pages stay where a server answers nothing for a moment', async () => {
  const ticks = [95_950, 95_952, 95_954, 95_956, 95_958]
  const page = vi.fn(pagesOf(ticks))
  const tape = openClockTape(page)
  await subscribe(100_000_000)
  await vi.advanceTimersByTimeAsync(600_000)
  await tape.loadOlder()
  // An empty page shows no hole, so the tape goes on with its rows, the older ones included, and
  // keeps its reach.
  page.mockResolvedValueOnce([])
  await subscribe(100_000_000)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(tape.rows.value).toEqual(ticks)
})

test('the deal of the first quote comes with a later page that lists it behind that quote', async () => {
  const deal = (time: number, volume: number) => asTick(quote(time * 1_000), { volume })
  const ticks = [deal(95_958, 100)]
  const source = {
    page: async () => [...ticks],
    read: ({ data_timestamp }: SnapshotRecord) => deal(data_timestamp! / 1_000, 200),
    orderOf: ({ time }: Tick) => time,
    timeOf: ({ time }: Tick) => time,
    overlap: tickOverlap,
  }
  const tape = scope.run(() => useTape({ key: () => 'any', pageSize: 3, open: () => source }))!
  await subscribe(100_000_000)
  await vi.advanceTimersByTimeAsync(4_000)
  push(100_004_000)
  // The pushed row of 200 matches the second deal alone, so it didn't tell the 300 before it, and
  // the page is taken whole. Had it matched only together with the first deal, the page's rows
  // would have been left out.
  ticks.push(deal(100_001, 300), deal(100_004, 200))
  await vi.advanceTimersByTimeAsync(600_000)
  expect(tape.rows.value).toEqual(ticks)
})
