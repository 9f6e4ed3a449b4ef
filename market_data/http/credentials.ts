import { fromJsonText } from '@/contract/kinds'
import type { ServerList } from '@/contract/servers'
import { parseRecord } from '@/app_shell/storage/parseRecord'
import { zuf } from '@/app_shell/zuf'
import { credentialsOf } from '@/dictionaries/requests/credentials'

export async function quoteCredentials(): Promise<Record<string, string>> {
  const [list, user] = await Promise.all([
    zuf.api.storage.get('serverlist'),
    zuf.api.user.userInfo(),
  ])
  return credentialsOf(parseRecord<ServerList>(list), user && fromJsonText(user))
}

/** Secrets do not belong into a log. */
export const withoutCredentials = (address: string) =>
  address
    .replace(/&?(?:app_key|auth_id|user_token)=[^&]*/g, '')
    .replace(/,?"(?:app_key|auth_id|user_token)":"[^"]*"/g, '')
