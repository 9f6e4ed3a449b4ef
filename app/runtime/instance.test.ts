/*
 * Plays several starts of the program within one process: each gets a fresh copy of the module,
 * with a server and flags of its own, and they contend for one address derived from the folder of
 * user data. A claim answers true to the owner and false to a start that found the owner running,
 * whose callback then fires. Owners release before a test ends, so nothing goes on listening.
 */
import { spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { chmodSync, mkdtempSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'claim-'))
  vi.stubEnv('DEVUZUD_USER_DATA', folder)
})
afterEach(() => {
  vi.unstubAllEnvs()
  rmSync(folder, { recursive: true })
})

/** The module as a new process has it. */
async function newStart() {
  vi.resetModules()
  const { announceEnd, claimUserData, releaseUserData } = await import('./instance')
  const onSecondStart = vi.fn<() => void>()
  return {
    claim: () => claimUserData(onSecondStart),
    release: releaseUserData,
    announceEnd,
    onSecondStart,
  }
}

/**
 * Killed by this signal, the process cannot remove its socket, so the path stays though nobody
 * listens there.
 */
const die = `require('net').createServer().listen(process.argv[1], () => process.kill(process.pid, 'SIGKILL'))`

it.skipIf(process.platform === 'win32')(
  'lets one of two starts at the same moment have the data, also after a crash',
  async () => {
    // The temporary folder is made with 0700 already; opened up here, it shows below that a start
    // narrows it again.
    chmodSync(folder, 0o755)
    spawnSync(process.execPath, ['-e', die, join(folder, 'running')])
    expect(statSync(join(folder, 'running')).isSocket()).toBe(true)

    const starts = [await newStart(), await newStart()]
    const claims = await Promise.all(starts.map(({ claim }) => claim()))
    expect(claims.toSorted()).toEqual([false, true])
    const owner = starts[claims.indexOf(true)]!
    await vi.waitFor(() => expect(owner.onSecondStart).toHaveBeenCalled())
    expect(statSync(folder).mode & 0o777).toBe(0o700)

    const late = await newStart()
    expect(await late.claim()).toBe(false)
    owner.release()
    expect(await late.claim()).toBe(true)
    late.release()
  },
)

it('has a start wait for the terminal that is ending', async () => {
  const [first, second] = [await newStart(), await newStart()]
  expect(await first.claim()).toBe(true)
  first.announceEnd()
  let claimed: boolean | undefined
  const claim = second.claim().then((answer) => (claimed = answer))
  // Another visit is answered later than the one before it.
  const visit = connect(join(folder, 'running'))
  await once(visit, 'connect')
  expect(claimed).toBeUndefined()
  // Releasing destroys the visits that were kept waiting. The second start sees its connection
  // close without a word, takes that for no answer, and tries the address again.
  first.release()
  await claim
  expect(claimed).toBe(true)
  expect(first.onSecondStart).not.toHaveBeenCalled()
  second.release()
})

it.runIf(process.platform === 'linux')(
  'brings the running terminal to the front also where the disk takes no files',
  async () => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined)
    vi.stubEnv('TMPDIR', folder)
    writeFileSync(join(folder, 'blocked'), 'a file where a folder should be')
    // No folder can be made below a file, so the claims must meet at an address outside the user
    // data.
    vi.stubEnv('DEVUZUD_USER_DATA', join(folder, 'blocked', 'Devuzud'))
    const [first, second, third] = [await newStart(), await newStart(), await newStart()]
    expect(await first.claim()).toBe(true)
    expect(await second.claim()).toBe(false)
    await vi.waitFor(() => expect(first.onSecondStart).toHaveBeenCalledOnce())
    first.release()
    expect(await third.claim()).toBe(true)
    third.release()
  },
)
