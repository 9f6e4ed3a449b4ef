/*
 * Builds users and passwords twice over one storage: the first round applies the changes of a case
 * in order, the second stands for a restart. Then it checks which of three candidate passwords
 * still matches.
 */
import { expect, it } from 'vitest'
import { openStorage } from '../storage'
import { createPasswords } from './passwords'
import { createUsers } from './users'

it.each([
  ['keeps a new password', 'none', ['Another-2027'], 'Another-2027'],
  ['keeps the last of two', 'none', ['Another-2027', 'Third-2028'], 'Third-2028'],
  ['goes back to the first one', 'none', ['Another-2027', 'Terminal-2026'], 'Terminal-2026'],
  ['lets a first step be shown again', 'changePassword', ['Another-2027'], 'Terminal-2026'],
])('%s over a restart', (_, firstSteps, changes, valid) => {
  const storage = openStorage()
  function start() {
    const users = createUsers()
    const user = users.find((each) => each.firstSteps === firstSteps)!
    return { user, passwords: createPasswords(storage, users) }
  }
  const before = start()
  for (const password of changes) before.passwords.set(before.user, password)

  // The new user objects know nothing of the changes, so a changed password can match only through
  // its row in storage.
  const { user, passwords } = start()
  const tried = ['Terminal-2026', 'Another-2027', 'Third-2028']
  expect(tried.filter((password) => passwords.matches(user, password))).toEqual([valid])
  const readable = storage.prepare("SELECT userId FROM password WHERE instr(hash, 'Another-2027')")
  expect(readable.all()).toEqual([])
})
