import type { LoginResult } from '@/contract/account'
import { isRecord, toJsonText } from '@/contract/kinds'
import { platform } from '../../runtime/platform'
import { readAuthorities } from './authorities'

let result: LoginResult | null = null

/** The sign-in that all windows share. */
export const heldResult = () => result
export const accessToken = () => result?.access_token ?? null
export const authorization = () => (result ? `Bearer ${result.access_token}` : null)
export const resultText = () => result && toJsonText(result)

export type Renewal = Pick<LoginResult, 'access_token' | 'refresh_token' | 'loginAppKey'>

const isFilled = (value: unknown) => typeof value === 'string' && value !== ''

/** Whatever lacks a token would end the sign-in that it takes the place of. */
export const isRenewal = (sent: unknown): sent is Renewal =>
  isRecord(sent) && isFilled(sent.access_token) && isFilled(sent.refresh_token)

/** A user's records and settings lie under the number, so that those of users without one would be everybody's. */
const isUser = (sent: unknown) =>
  isRecord(sent) && (isFilled(sent.userId) || typeof sent.userId === 'number')

export const isSignIn = (sent: unknown): sent is LoginResult =>
  isRenewal(sent) && isUser((sent as Partial<LoginResult>).userInfo)

/** Takes a sign-in over. Pages of our own servers read its token as a parameter. */
export function adopt(next: LoginResult | undefined) {
  if (!isSignIn(next)) return
  result = { ...next, authorities: readAuthorities(next.authorities) }
  shareTokens(next)
}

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
