/*
 * Turns account requests into calls on accounts and sessions and returns them as a list of routes.
 * Sign-in and sign-out bodies arrive as encrypted envelopes; other forms have plain fields, some
 * with a separately encrypted password. Where forUser wraps an answer, the guard has to run first,
 * because the user is looked up from the access token it has checked. Routes without a guard leave
 * any checking to their answer.
 */
import { text, type Call } from '../http/call'
import { Content, type Route } from '../http/routes'
import { accepted, refused, type Accounts } from './accounts'
import type { ContactKind } from './contacts'
import { accessTokenOf, type Guards } from './guards'
import { countries } from './regions'
import { openEnvelope, type ServiceKey } from './secrets'
import type { Sessions } from './sessions'
import type { SignInLog } from './signInLog'
import type { User } from './users'

export interface AccountService {
  accounts: Accounts
  sessions: Sessions
  signInLog: SignInLog
  guards: Guards
  key: ServiceKey
  /** The CBC vector shared with the terminals. */
  vector: string
  /** Pictures by type: 1 the sign-in banner, 2 the exit picture. */
  pictures: Map<string, { picCode: string; picData: string }>
}

/** The address prefix of the account service. */
export const accountPath = '/usercenter/auth'

/**
 * Reads each parameter through text, so the result has just the keys that were sent; any other
 * name comes out undefined.
 */
const stringsOf = (call: Call) =>
  Object.fromEntries(Object.keys(call.params).map((name) => [name, text(call.params, name)]))

export function accountRoutes(service: AccountService): Route[] {
  const { accounts, sessions, guards, key } = service

  const open = (call: Call) => openEnvelope(key, service.vector, call.params)
  // Decrypts one field that was encrypted by itself, unlike open, which handles a whole body. An
  // empty value is passed on without decryption.
  const secret = (call: Call, name: string) => {
    const value = text(call.params, name)
    return value && key.decrypt(value).toString('utf8')
  }
  const receiver = (call: Call) => text(call.params, 'mobile') || text(call.params, 'email')
  const tokenOf = (call: Call) => sessions.find(accessTokenOf(call))

  /** Answers for the signed-in user; the guard has checked the token. */
  const forUser = (answer: (user: User, call: Call) => unknown) => (call: Call) => {
    const user = accounts.userOf(tokenOf(call))
    return user ? answer(user, call) : refused(50006, '账号不存在')
  }

  // Swaps the encrypted parameters for the opened body before reading the fields. A non-empty
  // checkCode chooses sign-in by code, even if a password came along.
  function signIn(call: Call) {
    const { loginName, password, checkCode, platformType } = stringsOf({
      ...call,
      params: open(call),
    })
    const platform = platformType ?? ''
    return checkCode
      ? accounts.signInByCode(loginName ?? '', checkCode, platform)
      : accounts.signInByPassword(loginName ?? '', password ?? '', platform)
  }

  // The token comes from the encrypted body, with or without its Bearer prefix. Ending its session
  // stops the refresh token too. An unknown token gets the same answer as a known one.
  function signOut(call: Call) {
    const { token } = open(call)
    const found = sessions.find(String(token).replace(/^Bearer /i, ''))
    if (found) sessions.end(found.session)
    return accepted()
  }

  function refresh(call: Call) {
    const token = sessions.find(text(call.params, 'refreshToken'))
    // Must come before the next check: isLive is also false for an ended token, which would then
    // get 401 instead of 430.
    if (token?.ended) return refused(430, '当前用户已在其他设备登录')
    if (!sessions.isLive(token) || token.kind !== 'refresh') return refused(401, '登录已过期')
    // The new pair joins the same session, so ending that session later covers old and new tokens
    // alike.
    return accepted(sessions.renew(token))
  }

  const resetPassword = (call: Call) =>
    accounts.resetPassword(receiver(call), text(call.params, 'checkCode'), secret(call, 'password'))

  const changeContact = (kind: ContactKind, user: User, { params }: Call) =>
    accounts.changeContact(user, kind, text(params, kind), text(params, 'checkCode'))

  // The password is checked first; with a wrong one the check code never reaches accounts.
  const changeEmail = (user: User, call: Call) =>
    accounts.hasPassword(user, secret(call, 'password'))
      ? changeContact('email', user, call)
      : refused(50001, '密码错误')

  function signInByTicket(call: Call) {
    const fields = open(call)
    return accounts.signInByTicket(text(fields, 'ticket'), text(fields, 'platformType'))
  }

  // Built for each call because the last domain is the host name of the call's origin, without its
  // port.
  const configurationsOf = (origin: string): Record<string, unknown> => ({
    countryConfig: countries,
    NotShowDisclaimer: {
      domains: ['127.0.0.1', 'localhost', new URL(origin).hostname],
      tip: '您即将访问的页面由第三方提供，其内容与本终端无关。',
    },
  })

  const table: [path: string, guard: Route['guard'], answer: Route['answer']][] = [
    ['/zd/login', undefined, signIn],
    ['/zd/iplogin', undefined, (call) => accounts.signInByAddress(String(open(call).platformType))],
    ['/zd/ssologin', undefined, signInByTicket],
    ['/zd/logout', undefined, signOut],
    ['/refreshtoken', undefined, refresh],
    ['/checkcodeget', undefined, (call) => accounts.sendCode(receiver(call))],
    [
      '/register',
      undefined,
      ({ params }) =>
        accounts.register(
          text(params, 'mobile') || text(params, 'loginName'),
          text(params, 'password'),
          text(params, 'email'),
        ),
    ],
    ['/mobilemod', guards.bearer, forUser((user, call) => changeContact('mobile', user, call))],
    ['/emailmod', guards.signed, forUser(changeEmail)],
    ['/passwordreset', undefined, resetPassword],
    ['/defaultpasswordreset', undefined, resetPassword],
    [
      '/passwordresetemail',
      undefined,
      ({ params, origin }) => {
        const mail = text(params, 'loginName')
        // Points at the /newpassword route below, which reads mail and code back from the query.
        // URLSearchParams escapes them, so a@b travels as a%40b.
        const linkOf = (code: string) =>
          `${origin}${accountPath}/newpassword?${new URLSearchParams({ mail, code })}`
        return accounts.sendPasswordLink(mail, linkOf)
      },
    ],
    [
      '/newpassword',
      undefined,
      ({ params }) => {
        const { message } = accounts.resetPassword(text(params, 'mail'), text(params, 'code'), '')
        return new Content('text/plain; charset=utf-8', message!)
      },
    ],
    [
      '/passwordmod',
      guards.signed,
      forUser((user, call) =>
        accounts.changePassword(
          user,
          secret(call, 'password'),
          secret(call, 'newPassword'),
          tokenOf(call)!.session,
        ),
      ),
    ],
    [
      '/idinfomod',
      guards.signed,
      forUser((user, call) => accounts.completeInformation(user, stringsOf(call))),
    ],
    [
      '/configinfo',
      guards.bearer,
      ({ origin, params }) => {
        const found = configurationsOf(origin)[text(params, 'configCode')]
        // The configuration goes out as JSON text inside the answer, so the receiver has to parse
        // it separately.
        return found ? accepted(JSON.stringify(found)) : refused(404, '没有此配置')
      },
    ],
    [
      '/userinfo/v2',
      guards.bearer,
      forUser(({ userId, mobile, email, userName, details }) =>
        accepted({ userId, loginName: mobile, mobile, email, userName, ...details }),
      ),
    ],
    ['/myloginlog', guards.signed, forUser((user) => accepted(service.signInLog(user.userId)))],
    [
      '/zd/piclist',
      guards.bearer,
      ({ params }) => {
        const picture = service.pictures.get(text(params, 'picType'))
        // An unknown type gives an empty list, not a refusal.
        if (!picture) return accepted([])
        // A terminal that already holds the picture gets only its code.
        const isHeld = text(params, 'picCode') === picture.picCode
        // Blanks picData in a copy, since the object in the map serves later calls too.
        return accepted([isHeld ? { ...picture, picData: '' } : picture])
      },
    ],
    [
      '/userBehaviorInfo',
      guards.bearer,
      () =>
        accepted({
          conTypeName: '正式',
          custCity: '上海市',
          custIndustry: '资产管理',
          custProvince: '上海市',
          latestStartTime: '',
        }),
    ],
    ['/uploaderrorlogs', undefined, () => accepted()],
  ]

  return table.map(([path, guard, answer]) => ({ path: accountPath + path, guard, answer }))
}
