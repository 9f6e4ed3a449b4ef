import type * as desktop from '../../../../plugins/user/authManager'

type Shared = desktop.AuthManager

/** A page has no sibling applications to share a sign-in with: the calls go straight to the account service. */
export class AuthManager {
  loginFetch: Shared['loginFetch'] = (_, login) => login()
  logoutFetch: Shared['logoutFetch'] = (logout) => logout()
  getLoginStatus: Shared['getLoginStatus'] = async () => ({ isLoggedIn: false })
  beforeQuitWithoutLogout: Shared['beforeQuitWithoutLogout'] = async () => undefined
}
