import { launchEngine } from './engine/launch'
import { openProxyGate } from './proxy'
import type { Shell, ShellOptions } from './types'

/** Starts the program that draws the windows, and answers what the application drives them with. */
export async function startShell(options: ShellOptions): Promise<Shell> {
  const gate = await openProxyGate()
  let engine = await launchEngine(options, gate.address)
  const prepare = options.onLaunch?.()
  if (prepare) {
    engine.kill()
    await engine.ended
    await prepare()
    engine = await launchEngine(options, gate.address)
  }
  // The engine needs most of the time of a start; the rest of the shell loads meanwhile.
  const { createShell } = await import('./shell')
  return createShell(options, engine, gate)
}
