import { ref } from 'vue'
import { useRoute } from 'vue-router'
import type { SessionUser } from '@/contract/account'
import { fromJsonText, type JsonText } from '@/contract/kinds'
import { LATE, sharedUser } from '@/app_shell/bootstrap/resumeSharedSignIn'
import { zuf } from '@/app_shell/zuf'
import type { AcceptedSignIn } from './signIn/signIn'

/** Goes on with the sign-in that another application of this computer shares, if the page's address names one. */
export function useSharedSignIn(enter: (accepted: AcceptedSignIn) => Promise<void>) {
  const { autoLogin, userInfo } = useRoute().query
  const isResuming = ref(autoLogin === 'true' || autoLogin === LATE)

  const namedUser = async () =>
    autoLogin === LATE ? sharedUser() : fromJsonText(userInfo as JsonText<SessionUser | null>)

  /** Anybody can write an address: only the user whom the main process holds counts. */
  async function resume() {
    const named = await namedUser()
    const held = await zuf.api.user.userInfo()
    const result = held && fromJsonText(held)
    if (result && result.userInfo.userId === named?.userId) await enter({ code: 200, result })
  }

  // Whatever goes wrong, the user can still sign in by hand.
  if (isResuming.value) void resume().finally(() => (isResuming.value = false))
  return isResuming
}
