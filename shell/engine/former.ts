import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

/** In ms. A busy computer takes seconds to end an engine. */
const PATIENCE = 10_000

const noteIn = (profile: string) => join(profile, 'process')

/** Leaves the next start the number of the engine's process. A full disk keeps nobody from starting. */
export function noteProcess(profile: string, pid?: number) {
  try {
    writeFileSync(noteIn(profile), String(pid))
  } catch {}
}

/** Linux tells; elsewhere no engine counts as alive. */
function isInUse(profile: string) {
  try {
    const pid = readFileSync(noteIn(profile), 'utf8')
    // Another program may have got the number since.
    return readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes(profile)
  } catch {
    return false
  }
}

/**
 * The engine of a terminal that has crashed lives a moment longer, and writes into its profile. A new one would hand its
 * window over to it, and end.
 */
export async function waitForFormer(profile: string) {
  const end = Date.now() + PATIENCE
  while (isInUse(profile) && Date.now() < end) await wait(20)
}
