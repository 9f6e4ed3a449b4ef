/*
 * Checks the search for an engine and the choice of its profile on an imagined computer.
 * `programs` maps paths to contents, and the faked file functions answer from it, so no engine
 * installed on the real machine counts.
 */
import { join } from 'node:path'
import { expect, it, vi } from 'vitest'

/** The programs of a computer, with what stands in them. */
const programs = vi.hoisted(() => new Map<string, string>())

vi.mock(import('node:fs'), async (load) => ({
  ...(await load()),
  accessSync(path) {
    if (!programs.has(String(path))) throw new Error(`There is no ${String(path)}`)
  },
  statSync: ((path: string) => ({ size: programs.get(path)!.length })) as never,
  readFileSync: ((path: string) => programs.get(path)!) as never,
}))

const { findEngine } = await import('./find')
const { profileIn } = await import('./profile')

/**
 * Longer than the 10,000 bytes below which `snapOf` takes a file for a script and reads it.
 */
const PROGRAM = '\x7fELF'.padEnd(100_000)
const snap = { '/snap/bin/chromium': PROGRAM }
/** What Ubuntu installs in its place. */
const leading = { '/usr/bin/chromium-browser': '#!/bin/sh\nexec /snap/bin/chromium "$@"\n' }
const chrome = { '/usr/bin/google-chrome': PROGRAM }

// In the second case the search passes /snap/bin/chromium and then the script, as `snapOf` names a
// snap for both, before it reaches google-chrome. In the third the script is passed too, and the
// snap itself is not in the map.
it.runIf(process.platform === 'linux').each<[name: string, Record<string, string>, string?]>([
  ['a snap alone', { ...leading, ...snap }, '/snap/bin/chromium'],
  ['another one beside a snap', { ...leading, ...snap, ...chrome }, '/usr/bin/google-chrome'],
  ['none where a script leads to a snap that has gone', leading],
])('the engine is %s', (_, installed, found) => {
  vi.stubEnv('PATH', '/usr/bin:/snap/bin')
  vi.stubEnv('DEVUZUD_BROWSER', '')
  programs.clear()
  for (const [path, text] of Object.entries(installed)) programs.set(path, text)
  if (found) expect(findEngine()).toBe(found)
  else expect(findEngine).toThrow('No browser engine found')
})

it('a snap has a profile for each folder of user data where it may write, however it is started', () => {
  vi.stubEnv('HOME', '/home/li')
  for (const [path, text] of Object.entries({ ...snap, ...leading, ...chrome }))
    programs.set(path, text)
  const [first, second] = ['/home/li/.config/Devuzud', '/data'].map((folder) =>
    profileIn(folder, '/snap/bin/chromium'),
  )
  expect(first).toMatch(/^\/home\/li\/snap\/chromium\/common\/[^.][^/]+$/)
  expect(second).not.toBe(first)
  // The script's text names the same snap, so both ways of starting it share a profile.
  expect(profileIn('/data', '/usr/bin/chromium-browser')).toBe(second)
  expect(profileIn('/data', '/usr/bin/google-chrome')).toBe(join('/data', 'engine'))
})
