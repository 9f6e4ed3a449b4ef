import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeEach, expect, it, vi } from 'vitest'

const folder = mkdtempSync(join(tmpdir(), 'settings-'))
const file = join(folder, 'settings.json')
afterAll(() => rmSync(folder, { recursive: true }))
beforeEach(() => {
  vi.resetModules()
  vi.restoreAllMocks()
})

async function read(text: string, path = file) {
  writeFileSync(file, text)
  vi.stubEnv('DEVUZUD_SETTINGS', path)
  return (await import('./settings')).settings()
}

it('lays the file over the values of the local back end', async () => {
  const { bodyKey, bodyVector } = await read('{ "bodyKey": "0123456789abcdef" }')
  expect([bodyKey, bodyVector]).toEqual(['0123456789abcdef', 'local-vector-001'])
})

it.each([
  ['{ "sites": {', file, /JSON/],
  ['{ "bodyVector": "short" }', file, /"bodyVector" needs 16/],
  ['{}', `${file}.none`, /no such file/],
])('ends the start with %s, and says why', async (text, path, reason) => {
  const print = vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(process, 'exit').mockImplementation(() => {
    throw new Error('ended')
  })
  await expect(read(text, path)).rejects.toThrow('ended')
  expect(print.mock.calls).toEqual([[expect.stringMatching(reason)]])
  expect(print.mock.calls[0]![0]).toContain(path)
})
