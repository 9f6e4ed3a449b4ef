/*
 * Puts a file where the parent of the user data folder should be, and checks that a private
 * temporary folder takes over and stays the same when asked for again.
 */
import { mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, it, vi } from 'vitest'

const home = mkdtempSync(join(tmpdir(), 'home-'))
afterAll(() => rmSync(home, { recursive: true }))

it('is a private folder elsewhere while that of user data takes no files', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const userData = join(home, 'blocked', 'Devuzud')
  writeFileSync(join(home, 'blocked'), 'a file where a folder should be')
  // Must be set before the import, as the module calls `tmpdir()` while it loads. The temporary
  // folder then lies in `home` and is removed with it.
  vi.stubEnv('TMPDIR', home)
  vi.stubEnv('DEVUZUD_USER_DATA', userData)
  const { logsFolder, workFolder } = await import('./workFolder')

  expect(workFolder()).not.toBe(userData)
  expect(workFolder()).toBe(workFolder())
  expect(logsFolder).toBe(join(workFolder(), 'logs'))
  expect(statSync(workFolder()).mode & 0o777).toBe(0o700)
})
