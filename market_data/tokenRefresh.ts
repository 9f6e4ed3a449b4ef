import { fromJsonText } from '@/contract/kinds'
import { logFailure } from '@/app_shell/utils/logFailure'
import { log } from '@/app_shell/utils/log'
import { zuf } from '@/app_shell/zuf'

const REFRESH_EVERY = 180_000

/** "unknown": the account service has forgotten the sign-in. "replaced": the account has signed in elsewhere. */
export type SignInState = 'valid' | 'unknown' | 'replaced'

/** What an answer says of the sign-in. Any other one, such as of a service that has failed, says nothing of it. */
const states: Partial<Record<number, SignInState>> = {
  200: 'valid',
  401: 'unknown',
  430: 'replaced',
}

/** Renews the access token; the main process hands the new one to every later request. */
export async function refreshToken(onState: (state: SignInState) => void) {
  const { status, msg } = fromJsonText(await zuf.api.user.refreshToken())
  const state = states[status ?? 0]
  if (state !== 'valid') log(msg ?? `The token was not renewed: ${status}`)
  if (state) onState(state)
}

/** Renews the token every three minutes. Answers how to stop. */
export function keepTokenFresh(onState: (state: SignInState) => void) {
  const refresh = () =>
    void refreshToken(onState).catch((error) =>
      logFailure('The token was not renewed', error, 'warn'),
    )
  const timer = setInterval(refresh, REFRESH_EVERY)
  return () => clearInterval(timer)
}
