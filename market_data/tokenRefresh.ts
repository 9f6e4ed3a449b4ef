import { fromJsonText } from '@/contract/kinds'
import { logFailure } from '@/app_shell/utils/logFailure'
import { log } from '@/app_shell/utils/log'
import { zuf } from '@/app_shell/zuf'

const REFRESH_EVERY = 180_000

/** The account has signed in elsewhere. */
const SIGNED_OUT = 430

/** Renews the access token; the main process hands the new one to every later request. */
export async function refreshToken(onSignedOut: () => void) {
  const { status, msg } = fromJsonText(await zuf.api.user.refreshToken())
  if (status === SIGNED_OUT) onSignedOut()
  else if (status !== 200) log(msg ?? `The token was not renewed: ${status}`)
}

/** Renews the token every three minutes. Answers how to stop. */
export function keepTokenFresh(onSignedOut: () => void) {
  const refresh = () =>
    void refreshToken(onSignedOut).catch((error) =>
      logFailure('The token was not renewed', error, 'warn'),
    )
  const timer = setInterval(refresh, REFRESH_EVERY)
  return () => clearInterval(timer)
}
