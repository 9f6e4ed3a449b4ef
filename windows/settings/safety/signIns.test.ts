/*
 * Checks that sign-ins are reduced to one per platform and shown in Beijing time, with the service
 * replaced by a stub.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { loadSignIns } from './signIns'

const getLoginInfo = vi.hoisted(() => vi.fn())
vi.mock('@/app_shell/zuf', () => ({ zuf: fakeZuf({ api: { user: { getLoginInfo } } }) }))
afterEach(() => vi.unstubAllEnvs())

it("tells the latest sign-in from each platform by Beijing's time, wherever the browser stands", async () => {
  // New York would show 12:00:05 on the 24th for the first record. Beijing is eight hours ahead of
  // UTC, so 17:00:05 becomes 01:00:05 on the 25th.
  vi.stubEnv('TZ', 'America/New_York')
  const data = [
    { platformType: 'QVWB', loginTime: '2026-12-24T17:00:05.000Z' },
    { platformType: 'QVPC', loginTime: '2026-12-24T01:00:00.000Z' },
    { platformType: 'QVWB', loginTime: '2026-12-23T01:00:00.000Z' },
  ]
  getLoginInfo.mockResolvedValue({ status: 200, data })
  expect(await loadSignIns()).toEqual([
    { type: '网页版', time: '2026-12-25 01:00:05' },
    { type: 'Windows 终端', time: '2026-12-24 09:00:00' },
  ])
})
