import { readServerList } from '@/app_shell/network/serverList'
import { useRootStore } from '@/app_shell/store/root'
import { zuf } from '@/app_shell/zuf'
import { nowText } from '@/dictionaries/time/dates'
import { reportSignIn } from '../analytics/reportSignIn'
import type { AcceptedSignIn } from '../signIn/signIn'

/** What follows every accepted sign-in: the page learns its servers, and the sign-in is counted. */
export async function noteSignIn(accepted: AcceptedSignIn) {
  const store = useRootStore()
  store.setServerList(await readServerList())
  void reportSignIn(accepted)
  void zuf.api.storage.set('login_time', nowText())
}
