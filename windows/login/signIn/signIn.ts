import type { LoginReply, LoginResult } from '@/contract/account'
import { toJsonText } from '@/contract/kinds'
import { ifSaveUserInfo, userInfoStorageKey } from '@/app_shell/flags'
import { zuf } from '@/app_shell/zuf'
import { answerOf, unreadable } from '@/components/common/form/answerOf'

/** What an accepted sign-in leads to: the terminal, a new password, or the user's missing data. */
const welcomes = {
  200: '登录成功',
  50005: '初次登录,请修改密码!',
  50011: '初次登录,请补充信息!',
}
export type SignInCode = keyof typeof welcomes

const isAccepted = (status: number): status is SignInCode => status in welcomes

export type PasswordCredentials = { loginName: string; password: string }

export type Credentials = PasswordCredentials | { loginName: string; checkCode: string }

export interface AcceptedSignIn {
  code: SignInCode
  result: LoginResult
  /** For signing in again after a first step. */
  credentials?: PasswordCredentials
  /** The user had a code sent. */
  isByCode?: boolean
}

/** An accepted sign-in or a refusal, with the sentence to show. */
export interface SignInOutcome {
  accepted?: AcceptedSignIn
  message: string
}

export const signIn = (credentials: Credentials) =>
  take(
    zuf.api.user.userLogin(credentials as PasswordCredentials),
    'password' in credentials ? { credentials: { ...credentials } } : { isByCode: true },
  )

/** Signs in as the user of this computer's address, where a company has agreed on that. */
export const signInByAddress = () => take(zuf.api.user.ipLogin(), {})

/** Signs in with a request that a portal has encrypted. Whatever the refusal, the user is told whom to ask. */
export function signInByTicket(request: { ReqBody: string; Key: string }) {
  const { unit, phone } = zuf.api.client.settings.serviceContact
  const message = `您尚未开通Devuzud终端账号权限，请联系${unit}${phone}`
  const reply = zuf.api.user.ssoLogin(toJsonText(request))
  return take(
    reply.then((answer) => ({ ...answer, message })),
    {},
  )
}

async function take(
  reply: Promise<LoginReply>,
  origin: Pick<AcceptedSignIn, 'isByCode' | 'credentials'>,
): Promise<SignInOutcome> {
  const { status, code, message, data } = await answerOf(reply)
  if (!isAccepted(status)) return { message }
  if (!data?.userInfo) return unreadable('the account service named no user', message)
  await keepSignIn(data)
  const reason = isAccepted(code) ? code : status
  return { accepted: { ...origin, code: reason, result: data }, message: welcomes[reason] }
}

/** Only a browser stores the tokens: on the desktop the main process holds them. */
export async function keepSignIn(result: LoginResult) {
  await zuf.api.session.userLogin(result.userInfo)
  if (!ifSaveUserInfo) return
  await Promise.all([
    zuf.api.storage.set(userInfoStorageKey, JSON.stringify(result)),
    zuf.api.storage.set('appToken', result.access_token),
    zuf.api.storage.set('appTokenAi', result.access_token),
  ])
}
