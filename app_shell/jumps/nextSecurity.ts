import { nextTick } from 'vue'
import { within } from '../utils/timing'
import { PATIENCE } from './choices'
import { isSecurityInFront, type Jump, newestJump } from './order'

interface Coming {
  jump: Jump
  ended: Promise<unknown>
  /** Ends the store's wait for further choices. Until it has the security, there is nothing to go on from. */
  hurry?: () => void
}

let coming: Coming | undefined

/**
 * The security that the user has chosen and does not see yet. What he presses meanwhile is for that one, or for nothing:
 * not for what is still shown, nor for what he chooses afterwards.
 */
export const nextSecurity = {
  /** All that one jump leads to is awaited together. */
  follow(jump: Jump, end: Promise<unknown>, hurry?: () => void) {
    if (coming?.jump === jump) return
    const own = { jump, hurry, ended: within(PATIENCE, end).catch(() => undefined) }
    coming = own
    void own.ended.then(() => coming === own && (coming = undefined))
  },

  isComing: () => !!coming,

  /** False for a user who has asked for something else since. */
  isMeant: () => coming?.jump === newestJump(),

  /** What it is has still to be found out. */
  isUnknown: () => !!coming && !coming.hurry,

  /** Answers whether it is in front, once it has come or is given up. */
  async arrived() {
    if (!coming) return true
    const { jump, ended, hurry } = coming
    hurry?.()
    await ended
    await nextTick()
    return isSecurityInFront(jump)
  },
}
