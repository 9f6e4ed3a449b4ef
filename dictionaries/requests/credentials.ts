import type { LoginResult } from '@/contract/account'
import { addressIn, type ServerList } from '@/contract/servers'

/** The value of "app_key" among the pairs "name=value,name=value". */
const keyAmong = (pairs = '') =>
  pairs
    .split(',')
    .map((pair) => pair.split('='))
    .find(([name]) => name === 'app_key')?.[1]

/** What a quote server wants to know of who asks; nothing while any part of it is missing. */
export function credentialsOf(
  servers: Partial<ServerList>,
  signedIn: Pick<LoginResult, 'userInfo' | 'refresh_token'> | null | undefined,
): Record<string, string> {
  const app_key = keyAmong(addressIn(servers, 'quote_mac'))
  const auth_id = signedIn?.userInfo.userId
  const user_token = signedIn?.refresh_token
  return app_key && auth_id && user_token ? { app_key, auth_id, user_token } : {}
}
