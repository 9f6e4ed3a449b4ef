/*
 * Holds the signed-in user and the lock state in memory and reports changes to callbacks as a
 * status number: 1 for login, 0 for logout, 2 for lock and 3 for unlock.
 */
import type { SessionUser } from '@/contract/account'
import type { SessionService, SessionStatus } from '@/contract/services/runtime'
import { known } from './bridge/members'
import { createCallbacks } from './callbacks'

const changes = createCallbacks<{ status: SessionStatus }>()
const [isLocked, setLocked] = known(false)
let user: SessionUser | null = null
let unlocking: NodeJS.Timeout | undefined

/** Callbacks hear of a change before it happens. */
const report = (status: SessionStatus) => changes.call({ status })

export const session: SessionService = {
  async userLogin(next) {
    report(1)
    user = next
  },
  async userLogout() {
    report(0)
    user = null
  },
  async lock({ time = 0 }) {
    report(2)
    setLocked(true)
    // A new lock replaces the countdown of an earlier one; with time 0 it stays locked until
    // unlock is called.
    clearTimeout(unlocking)
    if (time > 0) unlocking = setTimeout(() => void session.unlock(), time)
  },
  async unlock() {
    report(3)
    setLocked(false)
  },
  isLocked,
  getUser: async (callback) => callback(user),
  onChange: async (callback) => changes.add(callback),
}
