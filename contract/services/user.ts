import type { AccountResponse, LoginReply, LoginResult, LoginStatus, SessionUser } from '../account'
import type { JsonText, Known } from '../kinds'
import type { MainSite, NetworkConfig, ServerList } from '../servers'

type Fields = Record<string, unknown>

/** The account service and the tokens of the signed-in user. */
export interface UserService {
  userLogin(
    credentials: { loginName: string; password: string } & Fields,
    productCode?: string,
  ): Promise<LoginReply>
  ipLogin(): Promise<LoginReply>
  /** With a request that somebody else has encrypted. */
  ssoLogin(request: JsonText<{ ReqBody: string; Key: string }>): Promise<LoginReply>
  userLogout(session: {
    loginName: string
    token: string
  }): Promise<AccountResponse | { success: true }>
  /** `checkWay` "1" sends the code to the mobile, "0" to the mail address. */
  getCheckCode(fields: Fields): Promise<AccountResponse>
  register(fields: Fields): Promise<AccountResponse>
  bindMobile(fields: Fields): Promise<AccountResponse>
  modifyMobile(fields: Fields): Promise<AccountResponse>
  modifyEmail(fields: Fields): Promise<AccountResponse>
  resetPassword(fields: Fields): Promise<AccountResponse>
  resetDefaultPassword(fields: Fields): Promise<AccountResponse>
  resetPasswordByEmail(fields: Fields): Promise<AccountResponse>
  modifyPassword(fields: Fields): Promise<AccountResponse>
  modifyUserInfo(fields: Fields): Promise<AccountResponse>
  getConfigInfo(fields: { configCode: string } & Fields): Promise<AccountResponse<string>>
  getUserInfo(): Promise<AccountResponse<Partial<SessionUser>>>
  /** The latest sign-in first. */
  getLoginInfo(): Promise<AccountResponse<{ loginTime: string; platformType: string }[]>>
  getPicture(fields: Fields): Promise<AccountResponse<{ picCode: string; picData: string }[]>>
  refreshToken(): Promise<JsonText<{ msg?: string; status?: number; accessToken?: string }>>
  getUserBehaviorInfo(): Promise<Fields | undefined>

  /** Null before any sign-in. */
  userInfo(): Promise<JsonText<LoginResult> | null>
  userInfov2(): Promise<JsonText<Partial<SessionUser>> | undefined>
  /** "Bearer " and the access token. */
  token(): Promise<string | null>
  setUserData(result?: LoginResult): Promise<void>
  checkAndRestoreAuthState(): Promise<(LoginStatus & { isLoggedIn: true }) | null>
  /** "kylin" for that edition, null otherwise. */
  setmacenv(variant: string | null): Promise<void>
  userLock(): Promise<void>
  beforeQuitWithoutLogout(): Promise<void>
  /** The chosen main site and the proxy, its password in clear text. */
  getNetwork(): Promise<Required<NetworkConfig>>
  /** Applies the proxy and fetches the server list: also the test of a connection. */
  initNetwork(): Promise<ServerList>
  updateServerlist(site: MainSite): Promise<ServerList>
  getMainSiteServers: Known<JsonText<MainSite[]>>
}
