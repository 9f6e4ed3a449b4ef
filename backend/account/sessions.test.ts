/*
 * Checks how sign-ins replace one another and what survives a restart. A test restarts by closing
 * the storage and calling start, which opens the same file again with fresh in-memory state. The
 * folder around it is made and removed for each test.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { openStorage, type Storage } from '../storage'
import { createSessions, type Sessions, type SignIn } from './sessions'
import { createSignInLog } from './signInLog'

let folder: string
let storage: Storage
let sessions: Sessions

function start() {
  storage = openStorage(join(folder, 'backend.sqlite'))
  sessions = createSessions(storage, 7200)
}
const open = (platformType: string, others: Partial<SignIn> = {}) =>
  sessions.open({ userId: '1', platformType, ...others }).access_token
const live = (tokens: string[]) => tokens.map((token) => sessions.isLive(sessions.find(token)))

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'sessions-'))
  start()
})
afterEach(() => {
  vi.useRealTimers()
  storage.close()
  rmSync(folder, { recursive: true })
})

it('ends the sign-in before in the same program alone, also after a restart', () => {
  const ended = vi.fn()
  const tokens = [open('QVUS'), open('QVWB'), open('QVUS', { userId: '2' })]
  storage.close()
  start()
  // Listeners live in memory, so this one is added after the restart.
  sessions.onEnd(ended)
  expect(live([...tokens, open('QVUS')])).toEqual([false, true, true, true])
  expect(ended.mock.calls).toEqual([[sessions.find(tokens[0]!)!.session, 'CK0001']])
})

it('lets sign-ins by address stand side by side, until there is a new password', () => {
  const shared = { isShared: true }
  const tokens = [open('QVWB', shared), open('QVWB'), open('QVWB', shared), open('QVUS')]
  expect(live(tokens)).toEqual([true, true, true, true])
  // The array is filled before live runs, so the new QVWB sign-in has already ended the second
  // token, the only unshared one of that program.
  expect(live([...tokens, open('QVWB')])).toEqual([true, false, true, true, true])
  // Unlike a new sign-in, endOthers ends shared ones too; just the session of the fourth token is
  // kept.
  sessions.endOthers('1', 'CK0002', sessions.find(tokens[3]!)!.session)
  expect(live(tokens)).toEqual([false, false, false, true])
})

it('remembers where each account was used', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-24T01:00:00Z') })
  const log = () => createSignInLog(storage)('1')
  open('QVUS')
  // Holds the new sign-in and the built-in earlier ones, which count back from the first sign-in
  // and so keep their times after the second.
  const before = log()
  expect(before[0]).toEqual({ loginTime: '2026-12-24T01:00:00.000Z', platformType: 'QVUS' })
  storage.close()
  vi.setSystemTime(new Date('2026-12-25T02:00:00Z'))
  start()
  open('QVWB')
  expect(log()).toEqual([
    { loginTime: '2026-12-25T02:00:00.000Z', platformType: 'QVWB' },
    ...before,
  ])
})
