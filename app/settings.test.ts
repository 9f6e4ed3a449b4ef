/*
 * Checks that a settings file is laid over the usual values, and that an unusable one ends the
 * start with a single message naming the file and the mistake. Each case writes the same file,
 * points the environment variable at it and imports the module afresh.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { localSettings } from '@/contract/settings'

const folder = mkdtempSync(join(tmpdir(), 'settings-'))
const file = join(folder, 'settings.json')
afterAll(() => rmSync(folder, { recursive: true }))
beforeEach(() => {
  // The module keeps the first settings it has read, so without a reset later cases would get
  // those of an earlier one.
  vi.resetModules()
  vi.restoreAllMocks()
})

/**
 * `path` may differ from the file that is written, which is how a missing file is tried.
 */
async function read(text: string, path = file) {
  writeFileSync(file, text)
  vi.stubEnv('DEVUZUD_SETTINGS', path)
  return (await import('./settings')).settings()
}

it('lays the file over the values of the local back end, in records too', async () => {
  const site = { protocol: 'https', host: 'terminal.example', port: 443 }
  // `about` names one member only, to show that its others keep their usual values. `sites` is
  // expected just as written here, which holds as long as the local settings name no other site.
  const own = { sites: { 4: site }, bodyKey: '0123456789abcdef', about: { holder: '示例' } }
  // Some editors begin a file with a byte order mark.
  expect(await read(`\uFEFF${JSON.stringify(own)}`)).toEqual({
    ...localSettings,
    ...own,
    about: { ...localSettings.about, holder: '示例' },
  })
})

const site = (members: string) => `{ "sites": { "4": { ${members} } } }`

// Each row holds the file's text, the path given to the module and the reason expected in the
// message. The site rows leave out a protocol and port, then a host, and last put a scheme into
// the host.
it.each([
  ['{ "sites": {', file, /JSON/],
  ['{}', `${file}.none`, /no such file/],
  ['["sites"]', file, /it must hold/],
  ['{ "site": {} }', file, /"site" is none of sites, /],
  ['{ "sites": { "1": {} } }', file, /"sites.1" is none of 2, 3, 4, 5/],
  ['{ "sites": { "4": "terminal.example" } }', file, /"sites.4" must be like/],
  [site('"host": "terminal.example"'), file, /"sites.4" must/],
  [site('"protocol": "https", "port": 443'), file, /"sites.4" must/],
  [site('"protocol": "https", "host": "https://a.example", "port": 443'), file, /"sites.4" must/],
  ['{ "bodyVector": "short" }', file, /"bodyVector" must be 16/],
  ['{ "bodyKey": 1234567890123456 }', file, /"bodyKey" must be 16/],
  ['{ "webDomains": "a.example" }', file, /"webDomains" must be a list of texts/],
  ['{ "about": { "holder": null } }', file, /"about.holder" must be a text/],
])('ends the start with %s, and says why', async (text, path, reason) => {
  const print = vi.spyOn(console, 'error').mockReturnValue()
  // A real exit would end the test run, and a mock that returned would let the code go on where it
  // never does; throwing stops it at the same place.
  vi.spyOn(process, 'exit').mockImplementation(() => {
    throw new Error('ended')
  })
  await expect(read(text, path)).rejects.toThrow('ended')
  // Comparing the whole list of calls also proves that only one message was printed.
  expect(print.mock.calls).toEqual([[expect.stringMatching(reason)]])
  expect(print.mock.calls[0]![0]).toContain(path)
})
