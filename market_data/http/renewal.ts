import { fromJsonText } from '@/contract/kinds'
import { zuf } from '@/app_shell/zuf'

/** Whoever is refused so soon after a renewal is not refused for the token's age. */
const FRESH = 60_000

let renewal = Promise.resolve(false)
/** Infinite while a renewal is under way. */
let endedAt = -Infinity

async function renew(): Promise<boolean> {
  try {
    return fromJsonText(await zuf.api.user.refreshToken()).status === 200
  } catch {
    return false
  } finally {
    endedAt = Date.now()
  }
}

/**
 * Renews the sign-in for a request that was refused: once for all that were sent with the old token. Answers whether
 * it is worth asking again.
 */
export function renewRefused(sentAt: number): Promise<boolean> {
  if (sentAt <= endedAt) return renewal
  if (Date.now() - endedAt < FRESH) return Promise.resolve(false)
  endedAt = Infinity
  return (renewal = renew())
}
