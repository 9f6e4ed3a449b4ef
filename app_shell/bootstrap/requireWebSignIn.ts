import type { RouteLocationNormalized } from 'vue-router'
import type { LoginResult } from '@/contract/account'
import { fromJsonText } from '@/contract/kinds'
import { parseRecord } from '@/contract/parseRecord'
import { userInfoStorageKey } from '../flags'
import { storage } from '../storage/pageStorage'
import { zuf } from '../zuf'

/** In a browser the main window opens only for a sign-in that the server still knows, and ends with it. */
export async function requireWebSignIn(to: RouteLocationNormalized, from: RouteLocationNormalized) {
  if (to.name === 'Main') {
    if ((await zuf.api.storage.get('serverlist')) && (await checkLoginState())) return true
    alert('请先登录')
    void zuf.api.tool.exitApp()
    return false
  }
  if (from.name !== 'Main' || to.name !== 'Login') return true
  // That loads the sign-in page anew. One shown before would use up the note that the user has signed out.
  void zuf.api.tool.exitApp()
  return false
}

async function checkLoginState(): Promise<boolean> {
  try {
    const [stored, token] = await Promise.all([
      zuf.api.storage.get(userInfoStorageKey),
      zuf.api.storage.get('appTokenAi'),
    ])
    const result = parseRecord<LoginResult>(stored) as LoginResult
    if (!token || result.access_token !== token) {
      await storage.clearAllElse()
      return false
    }
    await zuf.api.storage.set('appToken', token)
    await zuf.api.user.setUserData(result)
    await zuf.api.session.userLogin(result.userInfo)
    return fromJsonText(await zuf.api.user.refreshToken()).status === 200
  } catch {
    return false
  }
}
