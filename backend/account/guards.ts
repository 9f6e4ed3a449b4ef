import { text, type Call } from '../http/call'
import type { Guard } from '../http/routes'
import { isSignatureValid } from './secrets'
import type { Sessions, Token } from './sessions'

export const accessTokenOf = (call: Call) =>
  (call.headers.authorization ?? '').replace(/^Bearer /i, '')

const refusal = (message: string) => ({
  status: 401,
  code: 401,
  error_code: 2,
  error_info: message,
  message,
  msg: message,
})

export type Guards = ReturnType<typeof createGuards>

export function createGuards(sessions: Sessions, isSignatureOptional = false) {
  /** A live access token. */
  const bearer: Guard = (call) =>
    sessions.isLive(sessions.find(accessTokenOf(call)))
      ? undefined
      : refusal('登录已过期，请重新登录')

  /** A live access token that also signed the call's time. */
  const signed: Guard = (call) => {
    const refused = bearer(call)
    if (refused) return refused
    const { signature, timestamp } = call.headers
    if (isSignatureOptional && signature === undefined) return undefined
    return isSignatureValid(signature, timestamp, accessTokenOf(call))
      ? undefined
      : refusal('签名错误')
  }

  /** The refresh token a quote request carries among its fields. */
  function quoteToken(userId: string, refreshToken: string): Token | undefined {
    const token = sessions.find(refreshToken)
    return sessions.isLive(token) && token.kind === 'refresh' && token.userId === userId
      ? token
      : undefined
  }

  /**
   * The quote credentials. Terminals keep their first access token for quote requests, so it must
   * belong to the same sign-in but may have run out.
   */
  const credentials: Guard = (call) => {
    const token = quoteToken(text(call.params, 'auth_id'), text(call.params, 'user_token'))
    const access = sessions.find(accessTokenOf(call))
    return token && access && access.session === token.session
      ? undefined
      : refusal('no right to read quotes: sign in again')
  }

  return { bearer, signed, credentials, quoteToken }
}
