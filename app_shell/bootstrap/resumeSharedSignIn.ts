import type { RouteLocationNormalized } from 'vue-router'
import type { SessionUser } from '@/contract/account'
import { zuf } from '../zuf'

/** A silent server must not keep the window away: after this the sign-in page shows itself, and waits there. */
const PATIENCE = 1_000

/** Marks the address of a sign-in page that is to wait for `sharedUser`. */
export const LATE = 'late'

let checking: Promise<SessionUser | undefined> | undefined

/** The user of a shared sign-in. Whoever asks while it is being checked gets the same answer. */
export const sharedUser = () =>
  (checking ??= checkLinuxAutoLogin().finally(() => (checking = undefined)))

/**
 * Whoever has signed in to another application of the account system on this Linux computer need not do so again:
 * the sign-in page then finds the user in its address.
 */
export async function resumeSharedSignIn(
  to: RouteLocationNormalized,
  from: RouteLocationNormalized,
) {
  const { platform } = zuf.api.os.getSystemInfo()
  if (platform !== 'linux') {
    console.log(`[路由守卫] 当前平台为 ${platform}，跳过自动登录检查`)
    return true
  }
  // Coming from the main window means that the user has just signed out.
  if (to.name !== 'Login' || from.name === 'Main' || to.query.autoLogin) return true

  console.log('[路由守卫-Linux] 软件启动，检查是否可以自动登录')
  const late = new Promise<typeof LATE>((resolve) => setTimeout(resolve, PATIENCE, LATE))
  const user = await Promise.race([sharedUser(), late])
  if (user === LATE) return { name: 'Login', query: { ...to.query, autoLogin: LATE } }
  if (!user) {
    console.log('[路由守卫-Linux] Token 无效，显示登录页')
    return true
  }
  console.log('[路由守卫-Linux] Token 有效，添加自动登录参数')
  const query = { ...to.query, autoLogin: 'true', userInfo: JSON.stringify(user) }
  return { name: 'Login', query }
}

/** The user of a shared sign-in that the server still knows; the main process has then taken it over. */
async function checkLinuxAutoLogin(): Promise<SessionUser | undefined> {
  try {
    console.log('[路由守卫-Linux] 检查认证状态，尝试自动登录')
    const user = (await zuf.api.user.checkAndRestoreAuthState())?.data?.userInfo
    if (!user) {
      console.log('[路由守卫-Linux] 无有效登录状态')
      return undefined
    }
    console.log('[路由守卫-Linux] 发现有效登录状态')
    await zuf.api.session.userLogin(user)
    console.log('[路由守卫-Linux] 自动登录准备完成')
    return user
  } catch (error) {
    console.error('[路由守卫-Linux] 自动登录检查失败:', error)
    return undefined
  }
}
