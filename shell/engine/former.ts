import { readFileSync, readlinkSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

/** In ms. A busy computer takes seconds to end an engine. */
const PATIENCE = 10_000

const noteIn = (profile: string) => join(profile, 'process')

const read = (file: string) => {
  try {
    return readFileSync(file, 'utf8')
  } catch {
    return ''
  }
}

/** Stays when the computer gets another name; empty where the system has none. */
const computerId = () => read('/etc/machine-id').trim()

/** Leaves the next start the number of the engine's process, and its computer. A full disk keeps nobody from starting. */
export function noteProcess(profile: string, pid?: number) {
  try {
    writeFileSync(noteIn(profile), `${pid}\n${computerId()}`)
  } catch {}
}

/** Linux tells; elsewhere no engine counts as alive. Another program may have got the number since. */
const isInUse = (profile: string, pid: string) => read(`/proc/${pid}/cmdline`).includes(profile)

/**
 * The lock of a profile names computer and process. Where the computer has got another name since its engine was killed,
 * the next one would take the profile for one in use elsewhere. So it may be, in a home that two computers share.
 */
function removeLock(profile: string, pid: string) {
  const lock = join(profile, 'SingletonLock')
  try {
    if (readlinkSync(lock).endsWith(`-${pid}`)) rmSync(lock)
  } catch {}
}

/**
 * The engine of a terminal that has crashed lives a moment longer, and writes into its profile. A new one would hand its
 * window over to it, and end.
 */
export async function waitForFormer(profile: string) {
  const [pid = '', computer] = read(noteIn(profile)).split('\n')
  const end = Date.now() + PATIENCE
  while (isInUse(profile, pid)) {
    if (Date.now() >= end) return
    await wait(20)
  }
  if (computer && computer === computerId()) removeLock(profile, pid)
}
