import { launchEngine } from './engine/launch'
import { openProxyGate } from './proxy'
import type { Shell, ShellOptions } from './types'

/** Starts the program that draws the windows, and answers what the application drives them with. */
export async function startShell(options: ShellOptions): Promise<Shell> {
  const gate = await openProxyGate()
  const engine = launchEngine(options, gate.address)
  options.onLaunch?.()
  // The engine needs most of the time of a start; the rest of the shell loads meanwhile.
  const { createShell } = await import('./shell')
  return createShell(options, engine, gate)
}
