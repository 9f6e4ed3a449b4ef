import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { watchBreaks } from './breaks'

const networkInterfaces = vi.hoisted(() => vi.fn())
vi.mock('node:os', () => ({ networkInterfaces }))

const onBreak = vi.fn()
const inNetworks = (...addresses: string[]) =>
  networkInterfaces.mockReturnValue({
    lo: [{ address: '127.0.0.1', family: 'IPv4', internal: true }],
    ...Object.fromEntries(addresses.map((address) => [address, [{ address, family: 'IPv4' }]])),
  })

beforeEach(() => {
  vi.useFakeTimers()
  inNetworks('10.0.0.5')
  onBreak.mockClear()
  watchBreaks(onBreak)
})
afterEach(() => void vi.useRealTimers())

function breaksAfter(change: () => void) {
  vi.advanceTimersByTime(60_000)
  change()
  vi.advanceTimersByTime(60_000)
  return onBreak.mock.calls.length
}

it('tells once of each sleep, and of no busy moment', () => {
  const sleeps = [5_000, 60_000, 0, 12 * 3_600_000]
  const breaks = sleeps.map((time) => breaksAfter(() => vi.setSystemTime(Date.now() + time)))
  expect(breaks).toEqual([0, 1, 1, 2])
})

it('tells when a network is left, not when another one joins', () => {
  const networks = [['10.0.0.5', '192.168.1.7'], ['192.168.1.7'], [], ['192.168.1.7']]
  const breaks = networks.map((addresses) => breaksAfter(() => inNetworks(...addresses)))
  expect(breaks).toEqual([0, 1, 2, 2])
})
