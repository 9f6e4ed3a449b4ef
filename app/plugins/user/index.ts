/*
 * Provides the user service by joining the account calls, the sign-in held in memory and the one
 * shared between applications. A login reply is first stripped of unusable data, then offered to
 * the shared file and last adopted as the held session. Restoring goes the other way: an entry
 * from the file is adopted, renewed at the server and forgotten again unless that succeeds. The
 * module also keeps the latest user information as text and the renewals under way.
 */
import type { AccountResponse, LoginReply, LoginResult } from '@/contract/account'
import { fromJsonText, type JsonText, toJsonText } from '@/contract/kinds'
import type { UserService } from '@/contract/services/user'
import { logger } from '../../runtime/logger'
import { storedServers } from '../../runtime/sites'
import { storage } from '../../runtime/storage'
import { applicationVersion } from '../../version'
import {
  type AccountCall,
  call,
  type Fields,
  post,
  postEncrypted,
  requireAddress,
  useServerList,
  withPlatform,
} from './accountService'
import { AuthManager } from './authManager'
import {
  adopt,
  authorization,
  forget,
  heldResult,
  isRenewal,
  isSignIn,
  renew,
  resultText,
} from './heldSession'
import { getMainSiteServers, getNetwork, init, updateServerlist } from './networkSettings'
import { setmacenv } from './platformType'

const APP = 'com.vamo.app.ai'

const shared = new AuthManager({
  app: APP,
  tokenType: APP,
  // An empty key becomes null, which AuthManager reads as unknown, so entries are then not ruled
  // out as belonging to another server.
  rsakey: () => storedServers().rsakey || null,
  resume,
  own: storage,
})

/**
 * Each row becomes a method of the same name. Where a row is silent, `call` sends no identity,
 * adds the empty version field and leaves the platform out. A field listed under `passwords` is
 * encrypted on its own; one forgotten there would travel as plain text in the body.
 */
const calls = {
  getCheckCode: { path: '/checkcodeget' },
  register: { path: '/register' },
  bindMobile: { path: '/mobilemod', identity: 'auth' },
  modifyMobile: { path: '/mobilemod', identity: 'signed' },
  modifyEmail: { path: '/emailmod', identity: 'signed', passwords: ['password'] },
  resetPassword: { path: '/passwordreset', passwords: ['password'], platform: true },
  resetDefaultPassword: { path: '/defaultpasswordreset', passwords: ['password'], platform: true },
  resetPasswordByEmail: { path: '/passwordresetemail', platform: true },
  modifyPassword: {
    path: '/passwordmod',
    identity: 'signed',
    passwords: ['password', 'newPassword'],
    version: false,
    platform: true,
  },
  modifyUserInfo: { path: '/idinfomod', identity: 'signed', platform: true },
  getConfigInfo: { path: '/configinfo', identity: 'auth', platform: true },
  getLoginInfo: { path: '/myloginlog', identity: 'signed' },
  getPicture: { path: '/zd/piclist', identity: 'auth', version: false, platform: true },
} satisfies Record<string, AccountCall>

type PlainCalls = Pick<UserService, keyof typeof calls>

const plainCalls = Object.fromEntries(
  Object.entries(calls).map(([name, row]) => [name, (fields?: Fields) => call(row, fields)]),
) as unknown as PlainCalls

/**
 * These statuses let a reply's data become the held session. AuthManager is stricter and writes
 * only status 200 to the shared file.
 */
const signedIn = new Set([200, 50005, 50011])

/** Whatever else stands in place of a sign-in goes no further: other applications would share it. */
async function readLogin(answer: Promise<LoginReply>): Promise<LoginReply> {
  const reply = await answer
  // Only the data is dropped; status and message still reach the caller. A reply of 200 without a
  // usable token or user is therefore neither shared nor adopted.
  return isSignIn(reply.data) ? reply : { ...reply, data: undefined }
}

function adoptReply(reply: LoginReply) {
  if (signedIn.has(reply.status)) adopt(reply.data)
  return reply
}

/**
 * Filled by `getUserInfo` and emptied by `userLogout`, so that the next user does not get the
 * previous one's data.
 */
let userInformation:
  JsonText<NonNullable<Awaited<ReturnType<UserService['getUserInfo']>>['data']>> | undefined

/** The renewals under way, by the refresh token that each one has sent: a service may take it only once. */
const renewals = new Map<string | undefined, ReturnType<UserService['refreshToken']>>()

async function renewBy(refreshToken: string | undefined) {
  const body = withPlatform({ refreshToken })
  // Splitting `data` off keeps the new tokens out of the log line below, which prints only the
  // rest.
  const { data, ...rest } = await post<AccountResponse>('/refreshtoken', body, {
    Authorization: authorization() ?? '',
  })
  const isAccepted = rest.status === 200
  const isRenewed = isAccepted && isRenewal(data)
  void logger.log(`刷新token返回值: ${JSON.stringify(rest)}`, isRenewed ? 'info' : 'warn')
  // Somebody else may have signed in meanwhile.
  if (isRenewed && heldResult()?.refresh_token === refreshToken) renew(data)
  // The access token comes from the held session, not from the reply, so after a change of user in
  // the meantime the caller gets the token now in force.
  return toJsonText({
    msg: rest.msg,
    // Whoever hears 200 counts on new tokens.
    status: isAccepted && !isRenewed ? undefined : rest.status,
    accessToken: heldResult()?.access_token,
  })
}

export const user: UserService = {
  ...plainCalls,

  async userLogin(credentials) {
    const { mainSite } = await getNetwork()
    await requireAddress()
    // The order matters: `requireAddress` may run a set-up that installs its own list, so the
    // updated list is put in place afterwards. `login` reads the key only when it runs, and thus
    // encrypts with this one.
    useServerList(await updateServerlist(mainSite))
    const login = () =>
      readLogin(postEncrypted('/zd/login', { ...credentials, clientVersion: applicationVersion }))
    // `login` may not run at all: a sibling's valid sign-in for the same name is returned in its
    // place, and is adopted in the same way.
    return adoptReply(await shared.loginFetch(credentials.loginName, login))
  },
  async ipLogin() {
    await requireAddress()
    // There is no login name to compare with a shared entry, so this sign-in bypasses the shared
    // file altogether.
    const login = postEncrypted<LoginReply>('/zd/iplogin', { clientVersion: applicationVersion })
    return adoptReply(await readLogin(login))
  },
  async ssoLogin(request) {
    await requireAddress()
    const { ReqBody, Key } = fromJsonText(request)
    // Only the service can read whose it is, so no shared sign-in can stand in for it.
    const login = () => readLogin(post('/zd/ssologin', { ReqBody, Key }))
    // The empty name matches no user, so the server is asked even when a valid shared entry
    // exists; a success then replaces that entry.
    return adoptReply(await shared.loginFetch('', login))
  },

  async userLogout({ loginName, token }) {
    const logout = () =>
      postEncrypted<AccountResponse>(
        '/zd/logout',
        { loginName, macId: '', token },
        { Authorization: token },
      )
    try {
      return await shared.logoutFetch(logout)
    } finally {
      // Runs even when the server cannot be reached, so the user is signed out here in any case
      // while the error still goes to the caller.
      forget()
      userInformation = undefined
    }
  },

  async refreshToken() {
    await requireAddress()
    // Read after the wait above, since the session may have changed during it.
    const token = heldResult()?.refresh_token
    const renewal = renewals.get(token) ?? renewBy(token).finally(() => renewals.delete(token))
    // No await lies between the lookup and this line, so simultaneous callers with one token get
    // one promise. The removal in `finally` runs later than this line, even if the renewal fails
    // at once, so no finished renewal stays behind.
    renewals.set(token, renewal)
    return renewal
  },

  async getUserInfo() {
    const reply = await call<Awaited<ReturnType<UserService['getUserInfo']>>>({
      path: '/userinfo/v2',
      identity: 'auth',
    })
    userInformation = reply.data && toJsonText(reply.data)
    return reply
  },
  async userInfov2() {
    // An answer without data leaves the text undefined, so the next call asks the server again.
    if (!userInformation) await user.getUserInfo()
    return userInformation
  },
  async getUserBehaviorInfo() {
    const row: AccountCall = { path: '/userBehaviorInfo', identity: 'auth', version: false }
    return (await call<AccountResponse<Fields>>(row)).data
  },

  userInfo: async () => resultText(),
  token: async () => authorization(),
  setUserData: async (result) => adopt(result),

  async checkAndRestoreAuthState() {
    void logger.info('[用户插件] 开始检查认证状态文件')
    try {
      const status = await shared.getLoginStatus()
      if (!status.isLoggedIn) {
        void logger.info('[用户插件] 未发现有效登录状态')
        return null
      }
      void logger.info(`[用户插件] 发现有效登录状态，来自应用: ${status.app}`)
      // The server list tells whether the sign-in is one of this server.
      await requireAddress()
      // Leads through AuthManager to `resume` below, which also adopts the session. Nothing comes
      // back for an entry of another server, which stays in the file, or for one that the server
      // has ended, which is deleted.
      const resumed = await shared.resume(status)
      if (!resumed) return null
      void logger.info('[用户插件] 登录状态恢复成功')
      return resumed
    } catch (error) {
      void logger.error(`[用户插件] 检查认证状态失败: ${(error as Error).message}`)
      return null
    }
  },

  setmacenv,
  userLock: async () => console.log('user lock'),
  beforeQuitWithoutLogout: () => shared.beforeQuitWithoutLogout(),
  getNetwork,
  initNetwork: init,
  updateServerlist,
  getMainSiteServers,
}

/** The account service has forgotten a sign-in, or ended it for one elsewhere. */
const endings = new Set<number | undefined>([401, 430])

/** A sign-in that the server does not confirm is not held. This fails where the server says nothing of it. */
async function resume(result: LoginResult | undefined): Promise<LoginResult | undefined> {
  // Returning nothing makes AuthManager delete the entry, which suits one that lacks a token or a
  // user.
  if (!isSignIn(result)) return undefined
  // Must come before the renewal, which takes both its refresh token and its Authorization header
  // from the held session.
  adopt(result)
  let isKnown = false
  try {
    const { status } = fromJsonText(await user.refreshToken())
    isKnown = status === 200
    // Three outcomes: 200 keeps the sign-in, 401 or 430 returns nothing so that the entry is
    // deleted, and any other status, such as 500 or none, throws so that the entry stays for a
    // later try.
    if (!isKnown && !endings.has(status)) throw new Error(`The sign-in was not renewed: ${status}`)
  } finally {
    // Undoes the adoption above both for an ended sign-in and for a failed request.
    if (!isKnown) forget()
  }
  // Read anew because the renewal has replaced the tokens in the held session; `result` still
  // carries the old ones.
  return heldResult() ?? undefined
}
