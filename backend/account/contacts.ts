import type { Storage } from '../storage'
import type { User } from './users'

export type ContactKind = 'mobile' | 'email'

interface StoredContact {
  userId: string
  kind: ContactKind
  contact: string
}

/** A new mobile number or mail address outlasts the back end, as a new password does: its user signs in with it. */
export function createContacts(storage: Storage, users: User[]) {
  const select = storage.prepare('SELECT userId, kind, contact FROM contact')
  const insert = storage.prepare('INSERT OR REPLACE INTO contact VALUES (?, ?, ?)')

  for (const { userId, kind, contact } of select.all() as StoredContact[]) {
    const user = users.find((each) => each.userId === userId)
    if (user) user[kind] = contact
  }

  return {
    set(user: User, kind: ContactKind, contact: string) {
      user[kind] = contact
      insert.run(user.userId, kind, contact)
    },
  }
}

export type Contacts = ReturnType<typeof createContacts>
