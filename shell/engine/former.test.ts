import { spawnSync } from 'node:child_process'
import { lstatSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it, onTestFinished, vi } from 'vitest'

let computer = ''
vi.mock('node:fs', async (load) => {
  const fs = await load<typeof import('node:fs')>()
  const readFileSync = (file: string, encoding: 'utf8') =>
    file === '/etc/machine-id' ? computer : fs.readFileSync(file, encoding)
  return { ...fs, readFileSync }
})
const { noteProcess, waitForFormer } = await import('./former')

it.each([
  ['takes away', 'the lock of an engine that has ended here', 'a\n', 'a\n', 0],
  ['leaves', 'that of a computer that shares the home', 'a\n', 'b\n', 0],
  ['leaves', 'one where no computer has an id', '\n', '\n', 0],
  ['leaves', 'one of another engine', 'a\n', 'a\n', 1],
])('%s %s', async (verb, _, then, now, further) => {
  const profile = mkdtempSync(join(tmpdir(), 'former-'))
  onTestFinished(() => rmSync(profile, { recursive: true }))
  const { pid } = spawnSync('true')
  const lock = join(profile, 'SingletonLock')
  symlinkSync(`former-name-${pid + further}`, lock)
  computer = then
  noteProcess(profile, pid)
  computer = now
  await waitForFormer(profile)
  expect(!!lstatSync(lock, { throwIfNoEntry: false })).toBe(verb === 'leaves')
})
