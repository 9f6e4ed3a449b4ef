import { fromJsonText } from '@/contract/kinds'
import type { ServerList } from '@/contract/servers'
import { parseRecord } from '@/app_shell/storage/parseRecord'
import { zuf } from '@/app_shell/zuf'

const quoteKey = ({ serverlist = [] }: Partial<ServerList>) =>
  serverlist
    .find(({ name }) => name === 'quote_mac')
    ?.value.split(',')
    .map((pair) => pair.split('='))
    .find(([name]) => name === 'app_key')?.[1]

/** What a quote server wants to know of who asks; nothing while any part of it is missing. */
export async function quoteCredentials(): Promise<Record<string, string>> {
  const [list, user] = await Promise.all([
    zuf.api.storage.get('serverlist'),
    zuf.api.user.userInfo(),
  ])
  const app_key = quoteKey(parseRecord<ServerList>(list))
  const signedIn = user && fromJsonText(user)
  const auth_id = signedIn?.userInfo.userId
  const user_token = signedIn?.refresh_token
  return app_key && auth_id && user_token ? { app_key, auth_id, user_token } : {}
}

/** Secrets do not belong into a log. */
export const withoutCredentials = (address: string) =>
  address
    .replace(/&?(?:app_key|auth_id|user_token)=[^&]*/g, '')
    .replace(/,?"(?:app_key|auth_id|user_token)":"[^"]*"/g, '')
