import { fromJsonText } from '@/contract/kinds'
import { zuf } from '@/app_shell/zuf'

/** How long the outcome of a renewal stands, in ms: nobody renews again until then. */
const ACCEPTED = 60_000
const FAILED = 5_000
/** The account service has ended the sign-in, and will hardly think otherwise a moment later. */
const REFUSED = 60_000

const standing: Partial<Record<number, number>> = { 200: ACCEPTED, 401: REFUSED, 430: REFUSED }

let renewal = Promise.resolve(false)
let endedAt = -Infinity
/** Infinite while a renewal is under way. */
let standsUntil = -Infinity

async function renew(): Promise<boolean> {
  const status = await zuf.api.user
    .refreshToken()
    .then((reply) => fromJsonText(reply).status)
    .catch(() => undefined)
  endedAt = Date.now()
  standsUntil = endedAt + (standing[status ?? 0] ?? FAILED)
  return status === 200
}

/**
 * Renews the sign-in for a request that was refused: once for all that were sent with the old token. Answers whether
 * it is worth asking again: who is refused with a new token has no right to what he asks for. Of who is refused with
 * one that could not be renewed nobody knows, so this fails.
 */
export async function renewRefused(sentAt: number): Promise<boolean> {
  if (Date.now() >= standsUntil) {
    standsUntil = Infinity
    renewal = renew()
  }
  if (!(await renewal)) throw new Error('The sign-in could not be renewed')
  return sentAt <= endedAt
}
