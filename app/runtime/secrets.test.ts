/*
 * Checks that a protected password survives a restart and that a damaged key file is replaced.
 * Each test gets its own data folder, and a restart is imitated by importing the module afresh.
 */
import { mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'key-'))
  vi.stubEnv('DEVUZUD_USER_DATA', folder)
})
afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(folder, { recursive: true })
})

/** The module as a new process has it. */
async function secrets() {
  // Otherwise the key cached in the module would hide what is in the file.
  vi.resetModules()
  return import('./secrets')
}

it('keeps passwords readable over a restart, and goes on with a new key when the old one is damaged', async () => {
  const first = (await secrets()).protect('密码')
  expect((await secrets()).reveal(first)).toBe('密码')

  // Four bytes are not the 32 of a key, so the file is ignored and a new key takes its place.
  writeFileSync(join(folder, 'secrets.key'), 'torn')
  const after = await secrets()
  expect(after.reveal(first)).toBe('')
  expect((await secrets()).reveal(after.protect('neu'))).toBe('neu')
  expect(statSync(join(folder, 'secrets.key')).mode & 0o777).toBe(0o600)
})
