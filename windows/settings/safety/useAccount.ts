/*
 * Holds the signed-in user's account, first from storage and then refreshed from the service. A
 * changed contact is carried into the remembered accounts and the session, while a changed
 * password leads to a new sign-in.
 */
import { shallowRef } from 'vue'
import type { SessionUser } from '@/contract/account'
import { storage } from '@/app_shell/storage/pageStorage'
import { getSignedInUser } from '@/app_shell/storage/userStorage'
import { zuf } from '@/app_shell/zuf'
import { openBox } from '@/components/common/dialogs/openBox'
import { answerOf } from '@/components/common/form/answerOf'
import {
  renameRememberedAccount,
  renewRememberedPassword,
} from '../../login/signIn/rememberedAccounts'
import { signInAnew } from '../../main/session/endSession'
import CountdownNotice from '../CountdownNotice.vue'
import type { ContactKind } from './contacts'

/** The signed-in user's account as the service knows it now, and what follows from a change of it. */
export function useAccount() {
  const account = shallowRef<SessionUser>()

  async function load() {
    // Storage is read just while no account is held. Without a signed-in user the answer of the
    // service is dropped.
    const known = (account.value ??= (await getSignedInUser()) ?? undefined)
    const { data } = await answerOf(zuf.api.user.getUserInfo())
    if (known) account.value = { ...known, ...data }
  }

  async function contactChanged(kind: ContactKind, contact: string) {
    const before = account.value!
    // Needs the old contact to find the remembered entry, so it is taken from before.
    renameRememberedAccount(before[kind], contact)
    // Set before load, which merges the answer over it: the new contact survives even if the
    // answer lacks it.
    account.value = { ...before, [kind]: contact }
    await load()
    await zuf.api.session.userLogin(account.value)
  }

  function passwordChanged(password: string) {
    const notice = {
      title: '提示',
      message: '密码已修改，请重新登录',
      seconds: 5,
      caption: (left: number) => `确定(${left}s)`,
    }
    // Renewal starts while the notice still counts down. With finally, the new sign-in follows
    // even if renewal fails.
    const renewed = renewRememberedPassword(account.value!, password).then(() => storage.storage())
    openBox(CountdownNotice, notice, () => void renewed.finally(signInAnew))
  }

  void load()
  return { account, contactChanged, passwordChanged }
}
