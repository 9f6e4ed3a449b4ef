import { once } from 'node:events'
import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Download, DownloadOptions } from '@/contract/services/net'
import { connectPage } from '../bridge/pages'
import { downloader } from './download'

type Answer = (response: ServerResponse, request: IncomingMessage) => unknown

const servers: Server[] = []
let directory: string

async function serve(answer: Answer) {
  const server = createServer((request, response) => answer(response, request))
  servers.push(server.listen(0, '127.0.0.1'))
  await once(server, 'listening')
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}/file`
}

const prepare = async (url: string, options: Partial<DownloadOptions> = {}) =>
  (await downloader({ url, filename: 'a.txt', directory, ...options })) as Download

const contentOf = (name = 'a.txt') => readFile(join(directory, name), 'utf8')

const reply =
  (status: number, body = '', range?: string): Answer =>
  (response) =>
    response.writeHead(status, range ? { 'Content-Range': `bytes ${range}` } : {}).end(body)

/** Four of ten bytes, then nothing. */
const stall: Answer = (response) => response.writeHead(200, { 'Content-Length': 10 }).write('0123')

beforeEach(async () => void (directory = await mkdtemp(join(tmpdir(), 'download-'))))
afterEach(async () => {
  for (const server of servers.splice(0)) server.close().closeAllConnections()
  await rm(directory, { recursive: true })
})

it.each([
  ['the rest', reply(206, '456789', '4-9/10'), '0123456789'],
  ['the whole file again', reply(200, 'abcdefghij'), 'abcdefghij'],
  ['that nothing is missing', reply(416, 'error page', '*/4'), '0123'],
])('resumes when the server sends %s', async (_, answer, content) => {
  await writeFile(join(directory, 'a.txt'), '0123')
  await (await prepare(await serve(answer))).resume()
  expect(await contentOf()).toBe(content)
})

it.each([
  ['an error page', reply(404, 'not found')],
  ['a file that has shrunk', reply(416, '', '*/2')],
  ['another part', reply(206, '789', '7-9/10')],
  ['less than the whole', reply(206, '', '4-3/10')],
])('fails for %s, and keeps what it had', async (_, answer) => {
  await writeFile(join(directory, 'a.txt'), '0123')
  const told = { error: vi.fn(), success: vi.fn() }
  await expect((await prepare(await serve(answer), told)).resume()).rejects.toThrow(Error)
  expect([told.error.mock.calls.length, told.success.mock.calls.length]).toEqual([1, 0])
  expect(await contentOf()).toBe('0123')
})

it('goes on after a pause from the last byte on disk', async () => {
  const url = await serve((response, request) =>
    (request.headers.range === 'bytes=4-' ? reply(206, '456789', '4-9/10') : stall)(
      response,
      request,
    ),
  )
  const told = { error: vi.fn(), progress: vi.fn() }
  const download = await prepare(url, told)
  const first = download.start().catch(() => 'paused')
  await vi.waitUntil(() => download.receivedBytes === 4, 10_000)
  await download.pause()
  expect(await first).toBe('paused')

  await download.resume()
  expect(await contentOf()).toBe('0123456789')
  expect(told.progress).toHaveBeenLastCalledWith(10, 10)
  expect(told.error).not.toHaveBeenCalled()
})

/** A download that has come to 4 of 10 bytes before. */
async function prepareAgain(url: string, resumed: boolean) {
  const filePath = join(directory, 'a.txt')
  return Object.assign(await prepare(url), { resumed, filePath, receivedBytes: 4, totalBytes: 10 })
}

it.each([
  ['the rest of another file', reply(206, 'efgh', '4-7/8')],
  ['that the file ends before', reply(416, '', '*/2')],
])('begins again when the server answers %s', async (_, answer) => {
  await writeFile(join(directory, 'a.txt'), '0123')
  const url = await serve((response, request) =>
    (request.headers.range === 'bytes=4-' ? answer : reply(206, 'abcdefgh', '0-7/8'))(
      response,
      request,
    ),
  )
  await (await prepareAgain(url, true)).start()
  expect(await contentOf()).toBe('abcdefgh')
})

it.each([
  ['0123', ['a.txt']],
  ['somebody else’s', ['a (1).txt', 'a.txt']],
])(
  'leaves no half of a failed try beside the file, and what it has not written: %s',
  async (content, names) => {
    await writeFile(join(directory, 'a.txt'), content)
    const download = await prepareAgain(await serve(reply(200, 'abcdefghij')), false)
    await download.start()
    expect((await readdir(directory)).sort()).toEqual(names)
    expect(await readFile(download.filePath, 'utf8')).toBe('abcdefghij')
  },
)

it('stops with the page that asked for it', async () => {
  const url = await serve(stall)
  let download: Download | undefined
  const ask = async (progress: () => void) => void (download = await prepare(url, { progress }))
  const page = connectPage(vi.fn(), 1, () => ask)
  page.endpoint.receive(JSON.stringify(['call', 'ask', 0, [{ __zuf: 'function', value: '~1' }]]))
  const ended = (await vi.waitUntil(() => download)).start()
  await vi.waitUntil(() => download!.receivedBytes, 10_000)
  page.leave()
  await expect(ended).rejects.toThrow(/abort/i)
})

it('gives files of one name a file each, inside the folder', async () => {
  const url = await serve((response, request) => response.end(request.url))
  const names = ['a.txt', '../../a.txt', '..\\a.txt?x=/y']
  const all = await Promise.all(names.map((filename, n) => prepare(url, { filename, data: { n } })))
  await Promise.all(all.map((download) => download.start()))
  expect((await readdir(directory)).sort()).toEqual(['a (1).txt', 'a (2).txt', 'a.txt'])
  for (const [n, { filePath }] of all.entries())
    expect(await readFile(filePath, 'utf8')).toBe(`/file?n=${n}`)
  expect(await downloader({ url, filename: '..' })).toBe(false)
})

it('shortens a title that no file system takes for a name', async () => {
  const url = await serve(reply(200, 'report'))
  for (const filename of ['公告'.repeat(60), `a${'公告'.repeat(60)}`].map(
    (title) => `${title}.pdf`,
  ))
    for (const _ of [1, 2]) await (await prepare(url, { filename })).start()
  const names = await readdir(directory)
  expect(names).toHaveLength(4)
  for (const name of names) expect(name).toMatch(/^a?[公告]{80,}( \(1\))?\.pdf$/)
})

it('does not carry the token across a redirect to another origin', async () => {
  const foreign = await serve((response, { headers }) => response.end(JSON.stringify(headers)))
  const url = await serve((response, { headers }) =>
    response.writeHead(headers.signature ? 302 : 401, { Location: foreign }).end('moved'),
  )
  const authInfo = { Authorization: 'Bearer secret', Signature: 'secret', TimeStamp: 1 }
  await (await prepare(url, { authInfo })).start()
  expect(await contentOf()).toContain('bytes=0-')
  expect(await contentOf()).not.toContain('secret')
  // What is packed could not be resumed by its bytes.
  expect(await contentOf()).not.toContain('gzip')
})
