import { once } from 'node:events'
import { request, type IncomingMessage } from 'node:http'
import { connect, createServer, type AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { expect, it, onTestFinished } from 'vitest'
import { openProxyGate } from './proxy'

it.each(['GET http://HOST/', 'CONNECT HOST'])(
  'ends the way to a server with all that is on it when the page gives up (%s)',
  async (line) => {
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
      `${line.replace('HOST', host)} HTTP/1.1\r\nHost: ${host}\r\n` +
        `Proxy-Authorization: Basic ${btoa(`${username}:${password}`)}\r\n\r\n`,
    )
    const [asked] = await once(server, 'connection')
    if (line.startsWith('CONNECT')) await once(page, 'data')
    page.write('more')
    await once(asked, 'data')
    page.end()
    expect(await once(asked, 'end').catch(({ code }) => code)).toBe('ECONNRESET')
  },
)

it('leaves the names of hosts to a SOCKS proxy, also of plain requests', async () => {
  const gate = await openProxyGate()
  const proxy = createServer((socket) => {
    // No password is wanted; then comes the host, as a name with its length.
    socket.once('data', () => {
      socket.write(Buffer.from([5, 0]))
      socket.once('data', (asked: Buffer) => {
        const [, , , kind, length = 0] = asked
        const host = kind === 3 ? asked.toString('latin1', 5, 5 + length) : 'an address'
        socket.write(Buffer.from([5, 0, 0, 1, 0, 0, 0, 0, 0, 0]))
        socket.once('data', () => socket.end(`HTTP/1.1 200 OK\r\nConnection: close\r\n\r\n${host}`))
      })
    })
  }).listen(0, '127.0.0.1')
  await once(proxy, 'listening')
  onTestFinished(() => {
    gate.close()
    proxy.close()
  })
  await gate.setUpstream({ server: `socks5://127.0.0.1:${(proxy.address() as AddressInfo).port}` })
  const { username, password } = gate.credentials
  const headers = { 'Proxy-Authorization': `Basic ${btoa(`${username}:${password}`)}` }
  const asking = request(gate.address, { path: 'http://inside.invalid/', headers }).end()
  const [answer] = (await once(asking, 'response')) as [IncomingMessage]
  expect(await text(answer)).toBe('inside.invalid')
})
