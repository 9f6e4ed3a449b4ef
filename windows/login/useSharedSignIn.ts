import { useRoute } from 'vue-router'
import type { SessionUser } from '@/contract/account'
import { fromJsonText, type JsonText } from '@/contract/kinds'
import { zuf } from '@/app_shell/zuf'
import type { AcceptedSignIn } from './signIn/signIn'

/** The sign-in that another application of this computer shares, as the page's address names it. */
export function useSharedSignIn() {
  const { autoLogin, userInfo } = useRoute().query

  /** Anybody can write an address: only the user whom the main process holds counts. */
  async function find(): Promise<AcceptedSignIn | undefined> {
    const held = await zuf.api.user.userInfo()
    const named = fromJsonText(userInfo as JsonText<SessionUser | null>)
    const result = held && fromJsonText(held)
    return result && result.userInfo.userId === named?.userId ? { code: 200, result } : undefined
  }

  return { isNamed: autoLogin === 'true', find }
}
