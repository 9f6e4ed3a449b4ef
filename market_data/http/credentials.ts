import { readServerList } from '@/app_shell/network/serverList'
import { findSignIn } from '@/app_shell/network/signIn'
import { credentialsOf } from '@/dictionaries/requests/credentials'

type Credentials = Record<string, string>

let held: { token: string; credentials: Promise<Credentials> } | undefined

async function readCredentials(): Promise<Credentials> {
  return credentialsOf(...(await Promise.all([readServerList(), findSignIn()])))
}

/**
 * Credentials come from two long texts, and change only together with the token: read for every request, those texts
 * would hold up whatever else the main process has to say.
 */
export async function quoteCredentials(pending: Promise<string>): Promise<Credentials> {
  const token = await pending
  if (!token || held?.token !== token) held = { token, credentials: readCredentials() }
  const { credentials } = held
  const forget = () => void (held = undefined)
  // The server list may still be on its way.
  credentials.then(({ app_key }) => app_key || forget(), forget)
  return credentials
}

/** Secrets do not belong into a log. */
export const withoutCredentials = (address: string) =>
  address
    .replace(/&?(?:app_key|auth_id|user_token)=[^&]*/g, '')
    .replace(/,?"(?:app_key|auth_id|user_token)":"[^"]*"/g, '')
