import { expect, it } from 'vitest'
import { openStorage } from '../storage'
import { createContacts } from './contacts'
import { createUsers } from './users'

it('finds each user under the latest contacts after a restart', () => {
  const storage = openStorage()
  function start() {
    const users = createUsers()
    return { users, contacts: createContacts(storage, users) }
  }
  const { users, contacts } = start()
  contacts.set(users[0]!, 'mobile', '13900000001')
  contacts.set(users[0]!, 'mobile', '13900000002')
  contacts.set(users[1]!, 'email', 'new@devuzud.example')

  expect(
    start()
      .users.map(({ mobile, email }) => [mobile, email])
      .slice(0, 3),
  ).toEqual([
    ['13900000002', 'user1@devuzud.example'],
    ['13800000002', 'new@devuzud.example'],
    ['13800000003', 'user3@devuzud.example'],
  ])
})
