/*
 * Launches a small script as the engine, with real processes, to see when a start waits for the
 * engine of an earlier one. Each launch leaves the number of its process in the same profile,
 * where the next one finds it, so the order of launches matters.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { ShellOptions } from '../types'
import { launchEngine } from './launch'

/** Lives until its terminal ends. */
const STAND_IN = '#!/bin/sh\nread message <&3\n'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'launch-'))
  writeFileSync(join(folder, 'browser'), STAND_IN, { mode: 0o755 })
  vi.stubEnv('DEVUZUD_BROWSER', join(folder, 'browser'))
})
afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(folder, { recursive: true })
})

/** Tells, too, whether the engine was launched at once. */
async function launch() {
  const options = { userDataFolder: folder, switches: ['--headless'] } as ShellOptions
  const launched = vi.fn()
  const launching = launchEngine(options, 'http://gate')
  void launching.then(launched)
  // Without a former engine to wait for, launching needs no timer, so one turn of the event loop
  // is enough for it to finish.
  await nextTurn()
  return { launching, atOnce: launched.mock.calls.length > 0 }
}

it.runIf(process.platform === 'linux')(
  'launches an engine once the one of a crashed terminal has ended, whoever gets its number then',
  async () => {
    const former = await launch()
    const next = await launch()
    expect([former.atOnce, next.atOnce]).toEqual([true, false])
    ;(await former.launching).kill()
    const engine = await next.launching
    engine.kill()
    await engine.ended

    // This test's own process is alive, but its command line doesn't name the profile, so the
    // launch doesn't wait for it.
    writeFileSync(join(engine.profile, 'process'), String(process.pid))
    const last = await launch()
    expect(last.atOnce).toBe(true)
    ;(await last.launching).kill()
  },
)
