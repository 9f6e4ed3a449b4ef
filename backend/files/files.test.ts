/*
 * Downloads files from one running back end over HTTP and checks ranges, troubles made on demand
 * and signing. The guide is fetched whole at the start, and the range cases compare their parts
 * with those bytes. A trouble stays until a call uses it up, so a test must spend what it orders
 * or the next download is hit.
 */
import { afterAll, expect, it } from 'vitest'
import { controlAddress } from '../control/key'
import { TerminalClient } from '../testing/client'
import { startBackend } from '..'
import { files, pathOf } from './catalog'

const backend = await startBackend({ securities: 200 })
afterAll(() => backend.close())

const url = backend.url + pathOf(files.guide)
const whole = Buffer.from(await (await fetch(url)).arrayBuffer())
const size = whole.length
/**
 * Hits one call below /files/ and is then gone.
 */
const trouble = (kind: string) =>
  fetch(controlAddress(backend.url, 'trouble', { path: '/files/', kind, times: '1' }))

// The last case starts one past the final byte, so nothing is left to send and the answer is 416
// without a body.
it.each([
  ['bytes=5-', 206, `bytes 5-${size - 1}/${size}`, whole.subarray(5)],
  ['bytes=2-3', 206, `bytes 2-3/${size}`, whole.subarray(2, 4)],
  ['bytes=-4', 206, `bytes ${size - 4}-${size - 1}/${size}`, whole.subarray(-4)],
  [`bytes=${size}-`, 416, `bytes */${size}`, Buffer.alloc(0)],
])('answers the range %s', async (Range, status, range, body) => {
  const answer = await fetch(url, { headers: { Range } })
  expect([answer.status, answer.headers.get('Content-Range')]).toEqual([status, range])
  expect(Buffer.from(await answer.arrayBuffer())).toEqual(body)
})

it('cuts a file or overlooks a range on demand, whatever is asked about its size', async () => {
  await trouble('cut')
  // This must leave the cut in place, or the download after it would succeed.
  expect((await fetch(url, { method: 'HEAD' })).headers.get('Content-Length')).toBe(`${size}`)
  await expect(fetch(url).then((answer) => answer.text())).rejects.toThrow(TypeError)
  await trouble('noRange')
  // The range header is dropped before the file is served, hence 200 with the whole file instead
  // of 206.
  expect((await fetch(url, { headers: { Range: 'bytes=5-' } })).status).toBe(200)
})

it('gives a signed file to a signed call alone', async () => {
  const client = new TerminalClient(backend.url)
  await client.signIn('13800000001', 'Terminal-2026')
  const signedUrl = backend.url + pathOf(files.shares)
  const request = { method: 'POST', body: '{"market":"XSHE"}' }
  expect((await fetch(signedUrl, request)).status).toBe(401)
  const table = await (await fetch(signedUrl, { ...request, headers: client.signed() })).text()
  expect([table.includes(',XSHE,'), table.includes(',XSHG,')]).toEqual([true, false])
  const whole = { method: 'POST', headers: client.signed() }
  const lines = (await (await fetch(signedUrl, whole)).text()).split('\n')
  // Without a market the table must hold at least one share for each of these beginnings of a
  // code.
  const boards = ['600', '688', '000', '300', '83']
  expect(boards.filter((board) => !lines.some((line) => line.startsWith(board)))).toEqual([])
})
