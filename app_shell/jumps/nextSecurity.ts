import { nextTick } from 'vue'
import { within } from '../utils/timing'
import { PATIENCE } from './choices'
import { isSecurityInFront, type Jump, newestJump } from './order'

let coming: { jump: Jump; ended: Promise<unknown>; hurry?: () => void } | undefined

/**
 * The security that the user has chosen and does not see yet. What he presses meanwhile is for that one, or for nothing:
 * not for what is still shown, nor for what he chooses afterwards.
 */
export const nextSecurity = {
  /** All that one jump leads to is awaited together. `hurry` ends the store's wait for further choices. */
  follow<End>(jump: Jump, end: Promise<End>, hurry?: () => void) {
    if (coming?.jump === jump) return end
    const own = { jump, hurry, ended: within(PATIENCE, end).catch(() => undefined) }
    coming = own
    void own.ended.then(() => coming === own && (coming = undefined))
    return end
  },

  isComing: () => !!coming,

  /** False for a user who has asked for something else since. */
  isMeant: () => coming?.jump === newestJump(),

  /** Before the store has it, there is nothing to go on from. */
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
