import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import type { Storage } from '../storage'
import type { User } from './users'

export type Passwords = ReturnType<typeof createPasswords>

const hashOf = (password: string, salt: Buffer) => scryptSync(password, salt, 32)

/**
 * A new password outlasts the back end, as a hash: the terminal starts anew after the change, and this process with it.
 * Accounts that are there to show a first step get theirs back, like everything else.
 */
export function createPasswords(storage: Storage, users: User[]) {
  const lasting = new Set(users.filter(({ firstSteps }) => firstSteps === 'none'))
  const select = storage.prepare('SELECT salt, hash FROM password WHERE userId = ?')
  const insert = storage.prepare('INSERT INTO password VALUES (?, ?, ?)')
  const remove = storage.prepare('DELETE FROM password WHERE userId = ?')

  return {
    isChanged: (user: User) => !!select.get(user.userId),

    matches(user: User, password: string) {
      const kept = select.get(user.userId) as { salt: Buffer; hash: Buffer } | undefined
      if (!kept) return password === user.password
      return timingSafeEqual(hashOf(password, kept.salt), kept.hash)
    },

    set(user: User, password: string) {
      user.password = password
      remove.run(user.userId)
      if (!lasting.has(user) || password === user.firstPassword) return
      const salt = randomBytes(16)
      insert.run(user.userId, salt, hashOf(password, salt))
    },
  }
}
