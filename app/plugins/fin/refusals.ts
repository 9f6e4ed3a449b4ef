import type { AccountResponse } from '@/contract/account'
import { call } from '../user/accountService'
import { accessToken, heldResult } from '../user/heldSession'

/** Servers answer with it to who may not see a market, and also to who is no longer signed in. */
const NOT_AUTHORISED = 2

let question: Promise<boolean> | undefined

/** Asked once for all that is refused together. */
const isSignedIn = () =>
  (question ??= call<AccountResponse>({ path: '/userinfo/v2', identity: 'auth' })
    .then(
      ({ status }) => status === 200,
      () => false,
    )
    .finally(() => (question = undefined)))

/** Whether the user has no right to what was asked for with this token: asking again would not help. */
export async function isForGood(refusal: string, token: string | null) {
  const { error_code } = JSON.parse(refusal) as { error_code?: number }
  return error_code === NOT_AUTHORISED && (await isSignedIn()) && accessToken() === token
}

let owner: unknown
const names = new Set<string>()

/** What the user has no right to: paths with their markets. Whoever signs in next may have more. */
export function refusedToUser() {
  const user = heldResult()?.userInfo
  if (owner !== user) names.clear()
  owner = user
  return names
}
