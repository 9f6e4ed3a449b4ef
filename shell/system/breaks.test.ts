import { once } from 'node:events'
import { connect, createServer, type AddressInfo } from 'node:net'
import { afterAll, afterEach, beforeEach, expect, it, vi } from 'vitest'
import { watchBreaks } from './breaks'

const networkInterfaces = vi.hoisted(() => vi.fn())
vi.mock('node:os', () => ({ networkInterfaces }))

const HERE = '127.0.0.1'
const onSleep = vi.fn()
const server = createServer().listen(0, HERE)
afterAll(() => void server.close())

const inNetworks = (...addresses: string[]) =>
  networkInterfaces.mockReturnValue(
    Object.fromEntries(addresses.map((address) => [address, [{ address }]])),
  )

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'Date'] })
  inNetworks(HERE)
  onSleep.mockClear()
  watchBreaks(onSleep)
})
afterEach(() => void vi.useRealTimers())

function after(change: () => void) {
  vi.advanceTimersByTime(60_000)
  change()
  vi.advanceTimersByTime(60_000)
}

it('tells once of each sleep, and of no busy moment', () => {
  const sleeps = [5_000, 60_000, 0, 12 * 3_600_000]
  const told = sleeps.map((time) => {
    after(() => vi.setSystemTime(Date.now() + time))
    return onSleep.mock.calls.length
  })
  expect(told).toEqual([0, 1, 1, 2])
})

it('ends the connections of a network that is left, not when others come and go', async () => {
  const connection = connect((server.address() as AddressInfo).port, HERE)
  await once(connection, 'connect')
  const ended = [[HERE, '172.18.0.1'], [HERE], []].map((addresses) => {
    after(() => inNetworks(...addresses))
    return connection.destroyed
  })
  expect(ended).toEqual([false, false, true])
  expect(onSleep).not.toHaveBeenCalled()
})
