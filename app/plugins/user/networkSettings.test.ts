import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, it, vi } from 'vitest'
import type { MainSite } from '@/contract/servers'

const home = mkdtempSync(join(tmpdir(), 'home-'))
afterAll(() => rmSync(home, { recursive: true }))

it('takes a server list that the disk refuses', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  writeFileSync(join(home, 'blocked'), 'a file where a folder should be')
  vi.stubEnv('TMPDIR', home)
  vi.stubEnv('DEVUZUD_USER_DATA', join(home, 'blocked', 'Devuzud'))
  const { updateServerlist } = await import('./networkSettings')
  const { net } = await import('../../runtime/net')
  const { readStored } = await import('../../runtime/storage')
  const data = { serverlist: [], rsakey: 'key' }
  vi.spyOn(net, 'fetch').mockResolvedValue({ data } as never)

  expect(await updateServerlist({} as MainSite)).toEqual(data)
  expect(JSON.parse(readStored('serverlist')!)).toEqual(data)
})
