import type { LoginResult } from '@/contract/account'
import { fromJsonText } from '@/contract/kinds'
import { zuf } from '../zuf'

async function read(): Promise<LoginResult | null> {
  const record = await zuf.api.user.userInfo()
  return record && fromJsonText(record)
}

let reading: ReturnType<typeof read> | undefined

/**
 * The sign-in as the main process holds it now; nothing while nobody has signed in. With all its rights it is long:
 * whoever asks at the same time shares it.
 */
export const findSignIn = () => (reading ??= read().finally(() => (reading = undefined)))
