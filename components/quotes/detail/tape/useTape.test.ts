import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, ref, type EffectScope } from 'vue'
import type { SnapshotRecord } from '@/contract/security'
import type { LiveQuotesOptions } from '@/market_data/live/useLiveQuotes'

let live: LiveQuotesOptions<SnapshotRecord>
vi.mock('../usePanelQuotes', () => ({
  usePanelQuotes(_: unknown, options: typeof live) {
    live = options
    return { get: () => undefined }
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
  scope.stop()
  vi.useRealTimers()
})

const quote = (data_timestamp: number) => ({ data_timestamp }) as SnapshotRecord

/** A tape whose rows are times, of a server that a test answers for. */
function openTape(page: (newer: number) => Promise<number[]>) {
  const key = ref('600000.XSHG')
  const source = { page, read: (each: SnapshotRecord) => each.data_timestamp, place: Number }
  const tape = scope.run(() => useTape({ key: () => key.value, pageSize: 3, open: () => source }))!
  return { key, tape }
}

async function subscribe(first: number) {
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
  expect([tape.rows.value, tape.hasFailed.value]).toEqual([[3], true])
  await vi.advanceTimersByTimeAsync(1_000)
  expect([tape.rows.value, tape.hasFailed.value]).toEqual([[1, 2, 3], false])
})

test('another security begins with an empty tape, whatever still arrives', async () => {
  const answers: ((rows: number[]) => void)[] = []
  const { key, tape } = openTape(() => new Promise((resolve) => answers.push(resolve)))
  await subscribe(3)
  push(3)
  key.value = '600519.XSHG'
  await nextTick()
  expect(tape.rows.value).toEqual([])
  await subscribe(8)
  answers[0]!([1, 2, 3])
  answers[1]!([7])
  await vi.advanceTimersByTimeAsync(0)
  expect(tape.rows.value).toEqual([7])
})

test('older pages join without a gap or a double, also after a failure, until there is none', async () => {
  const page = vi
    .fn()
    .mockResolvedValueOnce([5, 6, 7])
    .mockRejectedValueOnce(new Error('no answer'))
    .mockResolvedValueOnce([3, 4, 5])
    .mockResolvedValueOnce([1, 2])
  const { tape } = openTape(page)
  await subscribe(7)
  await vi.advanceTimersByTimeAsync(0)
  expect(await tape.loadOlder()).toBe(0)
  expect(await tape.loadOlder()).toBe(2)
  expect(await tape.loadOlder()).toBe(2)
  expect(await tape.loadOlder()).toBe(0)
  expect(tape.rows.value).toEqual([1, 2, 3, 4, 5, 6, 7])
  expect(page.mock.calls).toEqual([[0], [3], [3], [5]])
})
