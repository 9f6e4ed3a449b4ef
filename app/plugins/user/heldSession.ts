import type { LoginResult } from '@/contract/account'
import { toJsonText } from '@/contract/kinds'
import { platform } from '../../runtime/platform'
import { readAuthorities } from './authorities'

let result: LoginResult | null = null

/** The sign-in that all windows share. */
export const heldResult = () => result
export const accessToken = () => result?.access_token ?? null
export const authorization = () => (result ? `Bearer ${result.access_token}` : null)
export const resultText = () => result && toJsonText(result)

/** Takes a sign-in over. Pages of our own servers read its token as a parameter. */
export function adopt(next: LoginResult | undefined) {
  if (!next) return
  result = { ...next, authorities: readAuthorities(next.authorities) }
  shareTokens(next)
}

export type Renewal = Pick<LoginResult, 'access_token' | 'refresh_token' | 'loginAppKey'>

/** Keeps everything of the sign-in but its tokens. */
export function renew({ access_token, refresh_token, loginAppKey }: Renewal) {
  if (!result) return
  result = { ...result, access_token, refresh_token }
  shareTokens({ access_token, loginAppKey })
}

export function forget() {
  result = null
  for (const key of ['Session', 'loginAppKey']) void platform.setParam({ key, value: undefined })
}

function shareTokens({
  access_token,
  loginAppKey,
}: Pick<LoginResult, 'access_token' | 'loginAppKey'>) {
  void platform.setParam({ key: 'Session', value: access_token })
  if (loginAppKey) void platform.setParam({ key: 'loginAppKey', value: loginAppKey })
}
