/*
 * Drives useChartFeed under fake timers, with the live quotes replaced by a mock that keeps the
 * options it is given. The tests then play the part of that module: subscribe() hands a first
 * quote to `load`, and `active` is read directly. What the feed shows and clears goes into one
 * list, so that their order can be checked. A chart has to be opened before subscribe(), which
 * uses the options of the newest one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, reactive, type EffectScope } from 'vue'
import type { SnapshotRecord } from '@/contract/security'
import type { LiveQuotesOptions } from '@/market_data/live/useLiveQuotes'
import { quote, samples } from '../samples'

let live: LiveQuotesOptions<SnapshotRecord>
const restart = vi.fn()
vi.mock('@/market_data/live/useLiveQuotes', () => ({
  useLiveQuotes(_: unknown, options: typeof live) {
    live = options
    return { restart }
  },
}))
vi.mock('@/app_shell/utils/log', () => ({ log: vi.fn() }))
const { useChartFeed } = await import('./useChartFeed')

let scope: EffectScope
beforeEach(() => {
  vi.useFakeTimers()
  restart.mockReset()
  scope = effectScope()
})
afterEach(() => {
  // Ends the feed's watchers, so that no chart of an earlier test reacts in the next.
  scope.stop()
  vi.useRealTimers()
})

/** A chart whose histories are what a test answers. */
function openChart(request: () => Promise<string>, keepsWhenHidden = false) {
  const props = reactive({
    stockCodeKey: samples.share,
    isActive: true,
    isShown: true,
    featureType: 1,
  })
  const chart = reactive({ code: 'A', period: 6 })
  const shown: string[] = []
  // The feed sets up watchers and a dispose hook outside a component, so it needs a scope of its
  // own.
  const feed = scope.run(() =>
    useChartFeed<string>({
      props,
      codes: () => chart.code,
      inputs: () => [chart.period],
      keepsWhenHidden,
      request,
      show: (history) => void shown.push(history),
      merge: () => {},
      clear: () => shown.push('nothing'),
    }),
  )!
  return { props, chart, shown, feed }
}

let subscription = new AbortController()
function subscribe() {
  // Only one subscription lives at a time: a load that still runs for the old one finds its signal
  // aborted.
  subscription.abort()
  subscription = new AbortController()
  return live.load!(quote(), subscription.signal)
}
/**
 * Lets answers that are already settled reach the feed, without moving the clock on to a later
 * attempt.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)

test('history is asked for before the first quote comes, and only once', async () => {
  const request = vi.fn().mockResolvedValue('day')
  const { shown, feed } = openChart(request)
  expect(request).toHaveBeenCalledOnce()
  // The load takes over the request made during setup instead of sending its own.
  await subscribe()
  expect(request).toHaveBeenCalledOnce()
  expect([shown, feed.state.value]).toEqual([['day'], 'shown'])
})

test('a history that waited long for the first quote is asked for again', async () => {
  const { shown } = openChart(vi.fn().mockResolvedValueOnce('old').mockResolvedValue('new'))
  // Longer than the 3,000 ms that an early answer is kept, so the load drops 'old' and asks anew.
  await vi.advanceTimersByTimeAsync(10_000)
  await subscribe()
  expect(shown).toEqual(['new'])
})

test('a failure is told and tried again by itself', async () => {
  const lost = new Error('no answer')
  const request = vi.fn().mockRejectedValueOnce(lost).mockResolvedValue('day')
  const { shown, feed } = openChart(request)
  // Not awaited, because the load stays pending between the failed attempt and the next.
  void subscribe()
  await settle()
  expect([shown, feed.state.value]).toEqual([['nothing'], 'failed'])
  await vi.advanceTimersByTimeAsync(1_000)
  expect([shown, feed.state.value]).toEqual([['nothing', 'day'], 'shown'])
})

test('a refusal stays until another security or the next visit, also where no quote ever comes', async () => {
  const refusal = { error_code: 2, code: 401 }
  const request = vi.fn().mockRejectedValue(refusal)
  const { props, chart, shown, feed } = openChart(request)
  await settle()
  // No quote has come: the refusal is told by the early request itself.
  expect(feed.state.value).toBe('refused')

  // A quote that comes all the same begins no series of attempts.
  await subscribe()
  await vi.advanceTimersByTimeAsync(600_000)
  expect([request.mock.calls.length, feed.state.value]).toEqual([1, 'refused'])

  props.isActive = false
  // Without this tick the watcher would see no change between leaving and coming back, and nothing
  // would be asked for.
  await nextTick()
  request.mockResolvedValue('day')
  props.isActive = true
  await nextTick()
  await subscribe()
  expect([shown.at(-1), feed.state.value]).toEqual(['day', 'shown'])

  // Rights that are lost take what is shown along.
  request.mockRejectedValueOnce(refusal)
  // The early answer is used up, so this load sends a request of its own and is refused after
  // 'day' was shown.
  await subscribe()
  expect([shown.at(-1), feed.state.value]).toEqual(['nothing', 'refused'])
  chart.code = 'B'
  await nextTick()
  expect(feed.state.value).toBe('loading')
})

test('another security empties the chart at once, and the newest load wins', async () => {
  const answers: ((history: string) => void)[] = []
  const { chart, shown, feed } = openChart(() => new Promise((resolve) => answers.push(resolve)))
  void subscribe()
  chart.code = 'B'
  await nextTick()
  expect([shown, feed.state.value]).toEqual([['nothing'], 'loading'])
  void subscribe()
  // B is answered first and A last; A's load has an aborted signal and must not show anything.
  answers[1]!('B')
  answers[0]!('A')
  await settle()
  expect(shown).toEqual(['nothing', 'B'])
})

test('a walk through a list asks for a history where it begins, and once more where it ends', async () => {
  const request = vi.fn().mockResolvedValue('day')
  const { chart, shown } = openChart(request)
  for (const code of 'BCDE') {
    chart.code = code
    await nextTick()
    void subscribe()
    await vi.advanceTimersByTimeAsync(30)
    // One request for A and one for B, the first step. C, D and E each follow within 100 ms and
    // have to rest.
    expect(request, `at ${code}`).toHaveBeenCalledTimes(2)
  }
  // With the 30 ms already spent at E this makes 100, which ends the rest. The load waits for the
  // same rest but resumes after the early request is made, so it adds none.
  await vi.advanceTimersByTimeAsync(70)
  expect(request).toHaveBeenCalledTimes(3)
  expect(shown.slice(-2)).toEqual(['nothing', 'day'])
})

test('another period empties the chart at once, too', async () => {
  const request = vi.fn().mockResolvedValueOnce('days').mockResolvedValue('weeks')
  const { chart, shown } = openChart(request)
  await subscribe()
  chart.period = 7
  await nextTick()
  // The mocked restart does nothing, so the test has to subscribe again by hand.
  expect(restart).toHaveBeenCalledOnce()
  await subscribe()
  expect(shown).toEqual(['days', 'nothing', 'weeks'])
  expect(request).toHaveBeenCalledTimes(2)
})

test('another security that comes with another period is asked for once', async () => {
  const request = vi.fn().mockResolvedValue('day')
  const { chart } = openChart(request)
  await subscribe()
  request.mockClear()
  // Both change within one tick, so the watcher over codes and inputs runs once.
  Object.assign(chart, { code: 'B', period: 7 })
  await nextTick()
  await subscribe()
  expect(request).toHaveBeenCalledOnce()
})

test('a hidden chart may stay current, for the security that it last showed', async () => {
  const { props, chart } = openChart(vi.fn().mockResolvedValue('day'), true)
  props.isShown = false
  await nextTick()
  expect(live.active!()).toBe(true)
  // While hidden, the chart still counts A as last shown, so B does not match and the feed rests.
  chart.code = 'B'
  await nextTick()
  expect(live.active!()).toBe(false)
  props.isShown = true
  await nextTick()
  expect(live.active!()).toBe(true)
  props.isActive = false
  expect(live.active!()).toBe(false)
})
