/*
 * Runs the warning notice against a faked server and checks that each strike is raised once, by
 * whichever way it arrives. Strikes are put into the server's results, then pushed through the
 * captured listener, found by a reload, or both. The steps build on one another: the counts of
 * notices and pop-ups add up from start to end.
 */
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { alertsLoad, resultsLoad } from '@/app_shell/alerts/alertState'
import { encodeBody } from '@/app_shell/records/jsonBody'
import type { TriggeredAlert } from '@/contract/alerts'
import type { LiveQuotesOptions } from '@/market_data/live/useLiveQuotes'
import { useWarningNotice } from './useWarningNotice'

/**
 * The notices count what is published on openWarning, with or without a pop-up.
 */
const server = vi.hoisted(() => ({
  results: [] as object[],
  notices: 0,
  warning_type: [1],
  listener: {} as LiveQuotesOptions<object>,
}))
const moveTop = vi.hoisted(() => vi.fn())

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      fin: {
        quote: {
          async getWarningResult() {
            // Positions are given anew at each request, so an older result moves from 0 to 1 when
            // a newer one comes. A strike told apart by its position would be raised again.
            const qsp_alert = server.results.map((result, start_pos) => ({ ...result, start_pos }))
            return { data: { qsp_alert } }
          },
        },
      },
    },
    channel: { publish: (topic: string) => topic === 'openWarning' && server.notices++ },
  }),
}))
vi.mock('../../auxiliary/ownWindow', () => ({ ownWindow: { moveTop } }))
vi.mock('@/app_shell/records/request', () => ({
  families: { priceAlerts: {} },
  // The one alert has id 1, which the strikes name as their underlying, and an end far enough away
  // to stay active.
  async send() {
    const body = { end_time: '2999-01-01', warning_type: server.warning_type }
    return { items: [{ id: '1', name: 'custom_warning', value: encodeBody(body) }] }
  },
}))
vi.mock('@/market_data/live/useLiveQuotes', () => ({
  // Keeps the options, so that the test itself can push quotes and announce the return of the
  // connection.
  useLiveQuotes: (_codes: unknown, options: object) => (server.listener = options),
}))

function strike(read_flag = 0) {
  // Grows by one with each strike, 93000000 and then 93000001, so no two strikes are taken for the
  // same one.
  const data_timestamp = 93_000_000 + server.results.length
  // The newest stands first, so that each later one moves it.
  const result = { underlying: '1', date: 20261225, data_timestamp, start_pos: 0, read_flag }
  server.results.unshift(result)
  return result as TriggeredAlert
}

it('raises each strike once, whether its push comes, is late or is lost', async () => {
  const push = (result: TriggeredAlert) => server.listener.onQuotes!([result], [''])
  vi.stubGlobal(
    'Audio',
    class {
      /**
       * Must give a promise, since the notice attaches a catch to it.
       */
      play = async () => undefined
    },
  )
  effectScope().run(useWarningNotice)
  strike()
  await Promise.all([alertsLoad.reload(), resultsLoad.reload()])
  expect(server.notices, 'from before the start').toBe(0)

  push(strike())
  await resultsLoad.reload()
  expect(server.notices, 'pushed, then listed').toBe(1)

  const late = strike()
  // The return of the connection reloads the results, where the strike is found without its push.
  server.listener.onReturn!()
  await expect.poll(() => server.notices).toBe(2)
  push(late)
  expect(server.notices, 'listed, then pushed').toBe(2)

  strike(1)
  await resultsLoad.reload()
  expect(server.notices, 'read on another terminal').toBe(2)

  expect(moveTop, 'the pop-up is seen').toHaveBeenCalledTimes(2)
  // The alerts must be loaded again before the push, as the kinds of notice are read from the
  // loaded alert.
  server.warning_type = [2]
  await alertsLoad.reload()
  push(strike())
  expect(server.notices, 'a sound alone').toBe(3)
  expect(moveTop).toHaveBeenCalledTimes(2)

  // Same time and security but thresholds of 10 and 9.9: two strikes, which take the count from 3
  // to 5.
  const met = strike()
  push({ ...met, alert_value: 10 })
  push({ ...met, alert_value: 9.9 })
  expect(server.notices, 'one quote, and then another threshold that it meets').toBe(5)
})
