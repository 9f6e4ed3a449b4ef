/*
 * Starts the web site on a temporary folder and checks over HTTP which answers come gzipped. The
 * pages are written to `dist` before the start, and each case compares the header and the text
 * with what was written there.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, it } from 'vitest'
import type { Backend } from '@/backend'
import { startWebSite } from './webSite'

const folder = mkdtempSync(join(tmpdir(), 'site-'))
const files = {
  'index.html': '<p>价格</p>'.repeat(1000),
  'short.html': '<p>价格</p>',
  'chime.wav': 'a sound '.repeat(1000),
}
let site: Backend

beforeAll(async () => {
  mkdirSync(join(folder, 'dist'))
  for (const [name, text] of Object.entries(files)) writeFileSync(join(folder, 'dist', name), text)
  site = await startWebSite(folder, { securities: 1 })
})
afterAll(async () => {
  // The server stops before its folder goes.
  await site.close()
  rmSync(folder, { recursive: true })
})

it.each([
  ['a page', '/', 'gzip', 'index.html', 'gzip'],
  ['a page for a browser that unpacks nothing', '/', 'identity', 'index.html', null],
  ['a page that would be no sooner there', '/short', 'gzip', 'short.html', null],
  ['a sound', '/chime.wav', 'gzip', 'chime.wav', null],
] as const)('packs what gains by it: %s', async (_what, path, accepted, file, encoding) => {
  // Without this header fetch would send one of its own. It unpacks gzip by itself, so the text
  // equals the file in each case.
  const answer = await fetch(site.url + path, { headers: { 'Accept-Encoding': accepted } })
  expect(answer.headers.get('Content-Encoding')).toBe(encoding)
  expect(await answer.text()).toBe(files[file])
})
