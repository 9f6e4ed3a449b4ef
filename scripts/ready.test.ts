/*
 * Runs the preparation script in a child process, inside a temporary folder holding copies of its
 * sources, and checks exit code and error output. The folder is made once before the test and
 * removed after it, so both runs start from the same state.
 */
import { spawnSync } from 'node:child_process'
import { cpSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, beforeAll, expect, it } from 'vitest'

const root = fileURLToPath(new URL('..', import.meta.url))

let folder: string

/** An installation in which nothing can be written down: not even root gets a file into a file. */
beforeAll(() => {
  folder = mkdtempSync(join(tmpdir(), 'installed-'))
  for (const path of ['scripts/ready.mjs', 'scripts/variants.mjs', 'shell/engine/find.ts'])
    cpSync(join(root, path), join(folder, path))
  // Linked packages make `installPackages` return before it would call npm.
  symlinkSync(join(root, 'node_modules'), join(folder, 'node_modules'))
  // As `.cache` is a file, `.cache/engine` cannot exist, so each run has to look for the engine
  // itself.
  writeFileSync(join(folder, '.cache'), '')
})
afterAll(() => rmSync(folder, { recursive: true }))

function makeReady(engine: string) {
  const script = `(await import('./scripts/ready.mjs')).makeReady()`
  const env = { ...process.env, DEVUZUD_BROWSER: engine }
  const options = ['--input-type=module', '--eval', script]
  return spawnSync(process.execPath, options, { cwd: folder, env, encoding: 'utf8' })
}

it('starts for a user who may only read the folder, and still names an engine that is missing', () => {
  expect(makeReady(process.execPath)).toMatchObject({ status: 0 })
  expect(makeReady('/none')).toMatchObject({
    status: 1,
    stderr: expect.stringContaining('DEVUZUD_BROWSER names no program: /none') as string,
  })
})
