/*
 * Checks what the caller and the store get when a server list is fetched, with `net.fetch`
 * answering whatever a test hands to `update`. The modules are imported only after the environment
 * is set, so that the user data folder lies beneath a plain file and cannot be created. Both tests
 * share one store.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import type { MainSite } from '@/contract/servers'

const home = mkdtempSync(join(tmpdir(), 'home-'))
afterAll(() => rmSync(home, { recursive: true }))

let update: (data: unknown) => Promise<unknown>
let stored: () => unknown
beforeAll(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  writeFileSync(join(home, 'blocked'), 'a file where a folder should be')
  vi.stubEnv('TMPDIR', home)
  vi.stubEnv('DEVUZUD_USER_DATA', join(home, 'blocked', 'Devuzud'))
  const { updateServerlist } = await import('./networkSettings')
  const { net } = await import('../../runtime/net')
  const { readStored } = await import('../../runtime/storage')
  update = (data) => {
    vi.spyOn(net, 'fetch').mockResolvedValue({ data } as never)
    return updateServerlist({} as MainSite)
  }
  stored = () => JSON.parse(readStored('serverlist')!)
})

const web = { name: 'Web', value: 'https://web.example' }
const quotes = { name: 'quote_mac2', value2: [{ ip: 'https://quotes.example/', markets: [] }] }

it('takes a server list that the disk refuses', async () => {
  const data = { serverlist: [web], rsakey: 'key' }
  expect(await update(data)).toEqual(data)
  expect(stored()).toEqual(data)
})

it('keeps of a server list what can be read, and the one before where nothing can', async () => {
  const damaged = [null, 5, {}, { value: 'https://a.example' }, { name: 'domain', value: 7 }]
  // Of the three entries in `value2`, the null and the one without an `ip` have to go, which
  // leaves exactly what `quotes` holds.
  const torn = { ...quotes, value2: [null, { markets: [] }, ...quotes.value2] }
  const readable = { serverlist: [web, quotes], rsakey: 'key' }
  await update({ serverlist: [...damaged, web, torn], rsakey: 'key' })
  expect(stored()).toEqual(readable)

  // The last reply is a proper array, but none of its five entries can be read, so it counts as
  // empty. None of the four may touch the list stored above.
  for (const data of [undefined, [], { serverlist: {} }, { serverlist: damaged }])
    await expect(update(data)).rejects.toThrow('sent no server list')
  expect(stored()).toEqual(readable)
})
