/*
 * Tests the player and the loading of a recorded day against a stubbed global, whose channel
 * writes each message into a list as a short text. Fake timers drive the playback, and each player
 * runs in an effect scope of its own that is stopped after the test. Expected texts therefore show
 * both what was published and in which order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, type EffectScope, nextTick, ref, shallowRef } from 'vue'
import { NO_VALUE, type StockCodeKey } from '@/contract/security'
import type { PlaybackEvent, PlaybackSnapshot } from '@/contract/topics'

const told: string[] = []
const getHistorySnapshotData = vi.fn()
vi.stubGlobal(
  'zuf',
  fakeZuf({
    channel: {
      // A list is told by its length in brackets, a single quote by its time in seconds.
      publish: (topic: string, { data }: PlaybackEvent) =>
        told.push(
          `${topic} ${Array.isArray(data) ? `[${data.length}]` : data.data_timestamp! / 1000}`,
        ),
    },
    api: {
      fin: { quote: { getHistorySnapshotData }, cache: { getMarketSummary: () => undefined } },
    },
  }),
)
/**
 * Loaded dynamically because static imports are hoisted and would run before the global is
 * stubbed.
 */
const { loadRecordedDay } = await import('./recordedDay')
const { usePlayer } = await import('./usePlayer')

let scope: EffectScope
beforeEach(() => {
  vi.useFakeTimers()
  scope = effectScope()
  told.length = 0
})
afterEach(() => {
  // Stopping the scope clears the player's interval while the fake timers that made it are still
  // in place.
  scope.stop()
  vi.useRealTimers()
})

/** Plays a day whose times are 1, 2, 3… */
async function play(length: number) {
  const day = shallowRef<PlaybackSnapshot[]>()
  const [rate, isPointing] = [ref(5), ref(false)]
  const player = scope.run(() =>
    usePlayer({
      quotes: () => day.value,
      date: () => '20261225',
      rate: () => rate.value,
      isPointing: () => isPointing.value,
    }),
  )!
  // Set after the player exists, since its watcher is not immediate and reacts to a change of day
  // alone.
  day.value = Array.from(
    { length },
    (_, i) => ({ data_timestamp: (i + 1) * 1000 }) as PlaybackSnapshot,
  )
  await nextTick()
  return { ...player, rate, isPointing }
}

test('a day is cleared, begins, goes on at its rate and stops at its end', async () => {
  const { rate, time, isPlaying, progress } = await play(4)
  expect(told).toEqual(['playBackEvent [0]', 'playBackEvent 1', 'playBackHistorySnapshot 1'])
  // At rate 5 a step takes 3,000 / 5 = 600 ms, so one step is done and the next is 1 ms away.
  await vi.advanceTimersByTimeAsync(1_199)
  expect(time.value).toBe(2)
  rate.value = 60
  // The new rate restarts the interval at 50 ms: two steps reach the fourth quote, and the third
  // tick, at 150 ms, finds the end and stops.
  await vi.advanceTimersByTimeAsync(151)
  expect([time.value, progress.value, isPlaying.value]).toEqual([4, 100, false])
})

test('the slider tells the day up to its position, and the cursor its quote behind the one before', async () => {
  const { seek, pointAt, isPointing, progress } = await play(4_000)
  expect(progress.value).toBe(0)
  isPointing.value = true
  told.length = 0
  seek(50)
  // Half of 4,000 is index 2,000, and the list up to and including it has 2,001 quotes.
  expect(told.splice(0)[0]).toBe('playBackEvent [2001]')
  pointAt(30)
  pointAt(1)
  await vi.advanceTimersByTimeAsync(600)
  // The first quote has none before it, so it is told alone. The step after 600 ms goes on to 2002
  // but leaves the history topics silent, as the user is pointing.
  expect(told).toEqual([
    'playBackPrevHistorySnapshot 29',
    'playBackHistorySnapshot 30',
    'playBackHistorySnapshot 1',
    'playBackEvent 2002',
  ])
})

test('a day without quotes empties all followers', async () => {
  const { isReady, isPlaying } = await play(0)
  expect(told).toEqual(['playBackEvent [0]', 'playBackEvent 0', 'playBackHistorySnapshot 0'])
  expect([isReady.value, isPlaying.value]).toEqual([false, false])
})

test('a record reads as a live quote would', async () => {
  const fields = 'trade_status last_px px_change_rate ttm_pe_rate buyprice01 buyvolume01'.split(' ')
  const data = {
    fields,
    a: ['OCALL', 1, 1, 1, 1, 1],
    b: ['TRADE', 10_500, -125, NO_VALUE, 10_490, 300],
  }
  getHistorySnapshotData.mockResolvedValue({ data })
  const security = {
    prod_code: '600000',
    finance_mic: 'XSHG',
    hq_type_code: 'ESA.M',
  } as StockCodeKey
  // The OCALL row is dropped. With no market summary the scale is 1,000, NO_VALUE stays undivided,
  // and the four missing levels fill the book side with 16 zeros.
  expect(await loadRecordedDay({ security, date: '20261225' })).toMatchObject([
    {
      last_px: 10.5,
      px_change_rate: -1.25,
      ttm_pe_rate: NO_VALUE,
      bid_grp: `10.49,300,0,0${',0'.repeat(16)}`,
      hq_type_code: 'XSHG.ESA.M',
    },
  ])
})
