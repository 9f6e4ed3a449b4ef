import { once } from 'node:events'
import { connect, createServer, type AddressInfo } from 'node:net'
import { TLSSocket } from 'node:tls'
import { afterAll, afterEach, beforeEach, expect, it, vi } from 'vitest'
import { watchBreaks } from './breaks'
import { cut } from './connections'

const networkInterfaces = vi.hoisted(() => vi.fn())
vi.mock('node:os', () => ({ networkInterfaces }))

const readFile = vi.hoisted(() => vi.fn())
vi.mock('node:fs/promises', () => ({ readFile }))

const HERE = '127.0.0.1'
const onSleep = vi.fn()
/** What servers hear at the end of a connection. */
const heard = vi.fn()
const server = createServer((socket) =>
  socket.on('error', ({ code }: NodeJS.ErrnoException) => heard(code)),
).listen(0, HERE)
afterAll(() => void server.close())

const inNetworks = (...addresses: string[]) =>
  networkInterfaces.mockReturnValue(
    Object.fromEntries(addresses.map((address) => [address, [{ address }]])),
  )

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setInterval', 'setTimeout', 'clearTimeout', 'Date'] })
  inNetworks(HERE)
  for (const mock of [onSleep, heard]) mock.mockClear()
  readFile.mockResolvedValue('')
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

async function open() {
  const connection = connect((server.address() as AddressInfo).port, HERE)
  await once(connection, 'connect')
  return connection
}

it('ends the connections of a network that is left, not when others come and go', async () => {
  const connection = await open()
  const ended = [[HERE, '172.18.0.1'], [HERE], []].map((addresses) => {
    after(() => inNetworks(...addresses))
    return connection.destroyed
  })
  expect(ended).toEqual([false, false, true])
  expect(onSleep).not.toHaveBeenCalled()
  // Whatever is on its way is not to arrive any more.
  await vi.waitFor(() => expect(heard).toHaveBeenCalledWith('ECONNRESET'))
})

it('gives up a connection that does not come about', async () => {
  const connection = connect({ port: 1, host: 'nowhere', lookup: () => {} })
  const isGivenUp = [14_000, 1_000].map((time) => {
    vi.advanceTimersByTime(time)
    return connection.destroyed
  })
  expect(isGivenUp).toEqual([false, true])
})

it('ends a secure connection, too', async () => {
  const connection = new TLSSocket(await open())
  cut(connection)
  expect(connection.destroyed).toBe(true)
})

it('ends a connection that is not heard for a quarter of a minute, and none that is just slow', async () => {
  const connections = [await open(), await open()]
  const ports = connections.map((each) => each.localPort!.toString(16).toUpperCase())
  const isEnded = async (...states: string[]) => {
    const rows = ports.map(
      (port, i) =>
        ` 176: 01004D0A:${port.padStart(4, '0')} 02004D0A:1F90 01 ${states[i]}     0        0 516993 3\n`,
    )
    readFile.mockResolvedValue(rows.join(''))
    await vi.advanceTimersByTimeAsync(12_000)
    return connections.map(({ destroyed }) => destroyed)
  }
  const resending = '000001AF:00000000 01:00000A80 00000008'
  const acknowledged = '00000000:00000000 02:00000A80 00000000'
  expect(await isEnded(resending, resending)).toEqual([false, false])
  expect(await isEnded(acknowledged, resending)).toEqual([false, true])
  expect(await isEnded(resending, resending)).toEqual([false, true])
})
