import { fromJsonText } from '@/contract/kinds'
import type { ServerList } from '@/contract/servers'
import { parseRecord } from '@/app_shell/storage/parseRecord'
import { zuf } from '@/app_shell/zuf'
import { credentialsOf } from '@/dictionaries/requests/credentials'

let held: { token: string; signIn: ReturnType<typeof readSignIn> } | undefined

const readSignIn = async () => {
  const text = await zuf.api.user.userInfo()
  return text && fromJsonText(text)
}

/** With all its rights the sign-in is a long text, and it changes only together with its token. */
function signInOf(token: string) {
  if (!token || held?.token !== token) held = { token, signIn: readSignIn() }
  const { signIn } = held
  signIn.catch(() => (held = undefined))
  return signIn
}

export async function quoteCredentials(token: Promise<string>): Promise<Record<string, string>> {
  const [list, signIn] = await Promise.all([
    zuf.api.storage.get('serverlist'),
    token.then(signInOf),
  ])
  return credentialsOf(parseRecord<ServerList>(list), signIn)
}

/** Secrets do not belong into a log. */
export const withoutCredentials = (address: string) =>
  address
    .replace(/&?(?:app_key|auth_id|user_token)=[^&]*/g, '')
    .replace(/,?"(?:app_key|auth_id|user_token)":"[^"]*"/g, '')
