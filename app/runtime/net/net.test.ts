/*
 * Drives the net service against real servers on this computer, with a real gate standing in for
 * the one of the shell. The mocked desktop hands out the gate's address and passes proxy settings
 * on to it. Tests start their servers through serve or useProxy, and the hook after each test
 * takes the proxy out and closes them, so that none of this reaches the next test.
 */
import { once } from 'node:events'
import { createServer, get, type RequestListener, type Server } from 'node:http'
import type { AddressInfo, Socket } from 'node:net'
import { text } from 'node:stream/consumers'
import { gzipSync } from 'node:zlib'
import { afterAll, afterEach, expect, it, vi } from 'vitest'
import { openProxyGate } from '@/shell/proxy'
import { net } from './index'

const gate = await openProxyGate()
vi.mock('../logger', () => ({ logger: { warn: vi.fn() } }))
// Vitest moves this call above the line that opens the gate. That works because `gate` is read
// only when desktop() is called.
vi.mock('../desktop', () => ({
  desktop: async () => ({ proxyAddress: () => gate.addressWithSecret, setProxy: gate.setUpstream }),
}))

const servers: Server[] = []
afterEach(async () => {
  await net.emptyProxy()
  // splice empties the list while handing it over. Closing the connections as well ends those that
  // are kept alive or still wait for an answer.
  for (const server of servers.splice(0)) server.close().closeAllConnections()
})
afterAll(gate.close)

async function serve(answer: RequestListener) {
  // Port 0 lets the system choose a free port, which can be read once the server is listening.
  const server = createServer(answer).listen(0, '127.0.0.1')
  servers.push(server)
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  return { server, port, url: `http://127.0.0.1:${port}` }
}

async function useProxy(answer: RequestListener, onTunnel: (socket: Socket) => void) {
  const { server, port } = await serve(answer)
  // Requests for plain addresses reach `answer`, and CONNECT requests come here. Without a
  // listener, a reset of the socket would be thrown as an uncaught error.
  server.on('connect', (_, socket: Socket) => onTunnel(socket.on('error', () => undefined)))
  await net.setProxy({ type: 'http', server: '127.0.0.1', port })
}

const silent = () => undefined
const refuseTunnel = (socket: Socket) => socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')

// The http address is forwarded to the proxy and the https one asks it for a tunnel, so both ways
// are covered. The request's own 100 ms end the wait long before the tunnel's limit of a minute.
it.each(['http', 'https'])('gives up on a proxy that says nothing (%s)', async (protocol) => {
  await useProxy(silent, silent)
  const asking = net.fetch(`${protocol}://site.example/`, { timeout: 100 })
  await expect(asking).rejects.toThrow('No answer from site.example within 100 ms')
})

it('cuts an answer that has stalled, but none that keeps coming', async () => {
  const { url } = await serve((request, response) => {
    response.write('.')
    if (request.url === '/stalls') return
    const dripping = setInterval(() => response.write('.'), 20)
    setTimeout(() => {
      clearInterval(dripping)
      response.end('done')
    }, 1_500)
  })
  // The answer takes 1.5 s, longer than the timeout of 1 s, but a dot comes every 20 ms: the limit
  // is for silence, not for the whole answer.
  const drips = () => net.fetch(url, { timeout: 1_000 })
  await Promise.all([
    expect(net.fetch(`${url}/stalls`, { timeout: 100 })).rejects.toThrow('No answer'),
    expect(drips()).resolves.toMatch(/done$/),
    // From there, a request has its connection before anything else can happen.
    expect(new Promise((resolve) => setTimeout(() => resolve(drips())))).resolves.toMatch(/done$/),
  ])
})

/** It leads to this computer, and counts as another one. */
const elsewhere = (port: number) => `http://0.0.0.0:${port}`

it('keeps a connection to another computer for the next request, and none that a request waits for', async () => {
  const { server, port } = await serve((request, response) => {
    if (request.url === '/answers') response.end('done')
  })
  const opened = vi.fn()
  server.on('connection', opened)
  const silent = expect(net.fetch(elsewhere(port), { timeout: 300 })).rejects.toThrow('No answer')
  for (const _ of [1, 2, 3]) expect(await net.fetch(`${elsewhere(port)}/answers`)).toBe('done')
  // One connection is held by the request that gets no answer; the three others run one after
  // another and share the second.
  expect(opened).toHaveBeenCalledTimes(2)
  await silent
  expect(await net.fetch(`${elsewhere(port)}/answers`)).toBe('done')
  // The silent request has timed out by now, and the last one still found the kept connection,
  // well within its idle limit of four seconds.
  expect(opened).toHaveBeenCalledTimes(2)
})

it('sends nothing over a connection that a change of the proxy has ended', async () => {
  const { port } = await serve((_, response) => response.end('done'))
  expect(await net.fetch(elsewhere(port))).toBe('done')
  // This server never has to act as a proxy, since nothing is asked before the setting is emptied
  // again. The two changes are there to end the connection that the first fetch left in the pool.
  await net.setProxy({ type: 'http', server: '127.0.0.1', port })
  await net.emptyProxy()
  expect(await net.fetch(elsewhere(port))).toBe('done')
})

it('asks an HTTP proxy for plain addresses as pages do, and fails when it refuses a tunnel', async () => {
  await useProxy(async (request, response) => {
    response.end(`${request.url} ${request.headers.host} ${await text(request)}`)
  }, refuseTunnel)
  // The proxy gets the full address in the request line and the host with its port. The data of a
  // POST travels as its body, hence the final c.
  expect(await net.fetch('http://site.example:81/a?b', { method: 'post', data: 'c' })).toBe(
    'http://site.example:81/a?b site.example:81 c',
  )
  // A secure address needs a tunnel, and any status but 200 for CONNECT rejects it, here 403.
  await expect(net.fetch('https://site.example/')).rejects.toThrow('cannot be reached')
})

it('takes neither a refused name nor a missing proxy for an answer', async () => {
  await useProxy((_, response) => response.writeHead(407).end(), refuseTunnel)
  await expect(net.fetch('http://site.example/')).rejects.toThrow('cannot be reached')
  // Taken off the list, so that the hook does not close it again. The proxy setting stays, and now
  // points to a port where nobody listens.
  servers.pop()!.close().closeAllConnections()
  await expect(net.fetch('http://site.example/')).rejects.toThrow('cannot be reached')
})

it('tells pages that a host is unknown with a status that no server uses', async () => {
  const { username, password } = gate.credentials
  const { port } = new URL(gate.address)
  // Asks the gate directly, with the full address as path, as a client does with a proxy. Names
  // under .invalid never resolve.
  const asking = get({
    port,
    path: 'http://nobody.invalid/',
    headers: { 'Proxy-Authorization': `Basic ${btoa(`${username}:${password}`)}` },
  })
  const [response] = await once(asking, 'response')
  // From 590 on, the main process takes a status for a failure of the gate. resume() discards the
  // body so that the response can end.
  expect(response.resume().statusCode).toBeGreaterThanOrEqual(590)
})

it.each(['gzip', 'GZIP', 'x-gzip'])('asks for packed answers, and unpacks %s', async (name) => {
  const { url } = await serve(({ headers }, response) => {
    // Without this header the server answers in plain text, which fails the test even though it
    // would be readable.
    if (headers['accept-encoding'] !== 'gzip') return response.end('as it is')
    response.writeHead(200, { 'Content-Encoding': name }).end(gzipSync('packed'))
  })
  expect(await net.fetch(url)).toBe('packed')
})

it.each(['GET', 'DELETE'])('sends the body of a %s request with its length', async (method) => {
  const { url } = await serve(async (request, response) => {
    response.end(`${request.headers['content-length']} ${await text(request)}`)
  })
  // The two characters take three bytes each in UTF-8, so a length counted in characters would be
  // 2 instead of 6.
  expect(await net.fetch(url, { method, body: '正文' })).toBe('6 正文')
})

/** Tells what has reached it, unless the address asks for a redirect. */
const redirecting: RequestListener = async (request, response) => {
  const { status, to } = Object.fromEntries(new URLSearchParams(request.url!.slice(1)))
  // Without `to` the answer leads back to the address just asked, which makes an endless circle.
  if (status) return void response.writeHead(Number(status), { Location: to ?? request.url }).end()
  const { authorization = '-', signature = '-' } = request.headers
  response.end(`${request.method} ${authorization} ${signature} ${await text(request)}`)
}

const signed = { Authorization: 'token', Signature: 'signature' }

// A 302 turns the POST into a GET without a body, while 307 and 308 repeat it. Another origin gets
// neither token nor signature, and a signed call that would carry its body there fails.
it.each([
  [302, 'the same', signed, 'GET token signature '],
  [307, 'the same', signed, 'POST token signature body'],
  [302, 'another', signed, 'GET - - '],
  [308, 'another', { 'Content-Type': 'text/plain' }, 'POST - - body'],
  [307, 'another', signed, expect.stringContaining('redirects a signed call')],
])('follows %i to %s origin with %o', async (status, origin, headers, result) => {
  // The two servers differ only in their port, which is enough to make another origin.
  const [{ url }, other] = [await serve(redirecting), await serve(redirecting)]
  const to = origin === 'another' ? other.url : '/end'
  const asking = net.fetch(`${url}/?status=${status}&to=${to}`, {
    method: 'POST',
    headers,
    body: 'body',
  })
  expect(await asking.catch((error: Error) => error.message)).toEqual(result)
})

it('follows no redirect in a circle, and none to a file', async () => {
  const { url } = await serve(redirecting)
  // The first request and 20 redirects are asked, 21 requests in all, before it gives up.
  await expect(net.fetch(`${url}/?status=302`)).rejects.toThrow('without end')
  await expect(net.fetch(`${url}/?status=302&to=file:///etc/passwd`)).rejects.toThrow('file:')
})
