import { once } from 'node:events'
import { connect, createServer, type AddressInfo } from 'node:net'
import { expect, it, onTestFinished } from 'vitest'
import { openProxyGate } from './proxy'

it.each(['GET http://HOST/', 'CONNECT HOST'])(
  'ends the way to a server with all that is on it when the page gives up (%s)',
  async (request) => {
    const gate = await openProxyGate()
    const server = createServer().listen(0, '127.0.0.1')
    await once(server, 'listening')
    onTestFinished(() => {
      gate.close()
      server.close()
    })
    const host = `127.0.0.1:${(server.address() as AddressInfo).port}`
    const { username, password } = gate.credentials
    const page = connect(Number(new URL(gate.address).port), '127.0.0.1')
    page.write(
      `${request.replace('HOST', host)} HTTP/1.1\r\nHost: ${host}\r\n` +
        `Proxy-Authorization: Basic ${btoa(`${username}:${password}`)}\r\n\r\n`,
    )
    const [asked] = await once(server, 'connection')
    if (request.startsWith('CONNECT')) await once(page, 'data')
    page.write('more')
    await once(asked, 'data')
    page.end()
    expect(await once(asked, 'end').catch(({ code }) => code)).toBe('ECONNRESET')
  },
)
