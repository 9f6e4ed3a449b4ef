import { randomUUID } from 'node:crypto'
import type { AccountResponse, LoginResult } from '@/contract/account'
import { authoritiesOf } from './authorities'
import type { ContactKind, Contacts } from './contacts'
import type { Passwords } from './passwords'
import type { Sessions, Token } from './sessions'
import { describeUser, type User } from './users'

export const accepted = <T>(data?: T, message = '操作成功'): AccountResponse<T> => ({
  status: 200,
  code: 200,
  message,
  msg: message,
  data,
})

export const refused = (status: number, message: string): AccountResponse<never> => ({
  status,
  code: status,
  message,
  msg: message,
})

const firstStepStatus = { none: 200, changePassword: 50005, completeInformation: 50011 }

export type Accounts = ReturnType<typeof createAccounts>

/** Users and what they may do to their account. Passwords arrive here decrypted. */
export function createAccounts(
  users: User[],
  passwords: Passwords,
  contacts: Contacts,
  sessions: Sessions,
  quoteKey: string,
) {
  const codes = new Map<string, string>()
  const tickets = new Map<string, User>()

  const findUser = (name: string) =>
    users.find((user) => name && (user.mobile === name || user.email === name))

  function signIn(
    user: User,
    platformType: string,
    isShared = false,
  ): AccountResponse<LoginResult> {
    const status = firstStepStatus[user.firstSteps]
    const data: LoginResult = {
      ...sessions.open({ userId: user.userId, platformType, isShared }),
      userInfo: describeUser(user),
      loginAppKey: quoteKey,
      code: status,
      authorities: authoritiesOf(user),
    }
    return { status, code: status, message: '登录成功', msg: '登录成功', data }
  }

  /** A code serves once. */
  function takeCode(receiver: string, code: string): boolean {
    const isRight = code !== '' && codes.get(receiver) === code
    if (isRight) codes.delete(receiver)
    return isRight
  }

  function issueCode(receiver: string) {
    const code = String(Math.floor(100_000 + Math.random() * 900_000))
    codes.set(receiver, code)
    return code
  }

  return {
    codes,
    findUser,
    takeCode,
    hasPassword: passwords.matches,
    userOf: (token: Token | undefined) => users.find((user) => user.userId === token?.userId),

    signInByPassword(name: string, password: string, platformType: string) {
      const user = findUser(name)
      if (!user || !passwords.matches(user, password)) return refused(50001, '账号或密码错误')
      return signIn(user, platformType)
    },

    signInByCode(mobile: string, code: string, platformType: string) {
      const user = findUser(mobile)
      if (!user || !takeCode(mobile, code)) return refused(50002, '验证码错误')
      return signIn(user, platformType)
    },

    signInByAddress: (platformType: string) => signIn(users[0]!, platformType, true),

    issueTicket(user: User) {
      const ticket = randomUUID()
      tickets.set(ticket, user)
      return ticket
    },

    /** A ticket serves once. */
    signInByTicket(ticket: string, platformType: string) {
      const user = tickets.get(ticket)
      tickets.delete(ticket)
      return user ? signIn(user, platformType) : refused(50007, '登录凭证无效或已使用')
    },

    changeContact(user: User, kind: ContactKind, contact: string, code: string) {
      if ((findUser(contact) ?? user) !== user)
        return refused(50004, `该${kind === 'mobile' ? '手机号' : '邮箱'}已被其他账号使用`)
      if (!takeCode(contact, code)) return refused(50002, '验证码错误')
      contacts.set(user, kind, contact)
      return accepted(undefined, '更换成功')
    },

    sendCode(receiver: string) {
      if (!receiver) return refused(50003, '请输入手机号或邮箱')
      // Nothing is really sent: the user finds it where the accounts stand.
      console.error(`The code for ${receiver} is ${issueCode(receiver)}`)
      return accepted(undefined, '验证码已发送')
    },

    /** The password stays until its user opens the link. */
    sendPasswordLink(mail: string, linkOf: (code: string) => string) {
      if (!findUser(mail)) return refused(50006, '该邮箱未注册')
      console.error(`The link that resets the password of ${mail} is ${linkOf(issueCode(mail))}`)
      return accepted(undefined, '新密码链接已发送至您的邮箱')
    },

    register(name: string, password: string, email: string) {
      if (findUser(name)) return refused(50004, '该账号已注册')
      users.push({
        ...users[0]!,
        purpose: 'registered',
        userId: String(Number(users[0]!.userId) + users.length),
        mobile: name,
        email,
        userName: '',
        password,
        firstPassword: password,
        firstSteps: 'completeInformation',
        details: {},
      })
      return accepted(undefined, '注册成功')
    },

    changePassword(user: User, old: string, next: string, session: string) {
      if (!passwords.matches(user, old)) return refused(50001, '原始密码错误')
      passwords.set(user, next)
      if (user.firstSteps === 'changePassword') user.firstSteps = 'none'
      sessions.endOthers(user.userId, 'CK0002', session)
      return accepted(undefined, '密码修改成功')
    },

    /** Without a new password the account gets its first one back, to be changed at the next sign-in. */
    resetPassword(receiver: string, code: string, next: string) {
      const user = findUser(receiver)
      if (!user) return refused(50006, '账号不存在')
      if (!takeCode(receiver, code)) return refused(50002, '验证码错误')
      passwords.set(user, next || user.firstPassword)
      if (!next) user.firstSteps = 'changePassword'
      sessions.endOthers(user.userId, 'CK0002')
      return accepted(undefined, next ? '密码重置成功' : '密码已重置为初始密码，请登录后修改')
    },

    completeInformation(user: User, details: Record<string, string>) {
      const { userName, mobile, email, ...others } = details
      user.userName = userName || user.userName
      user.mobile = mobile || user.mobile
      user.email = email || user.email
      user.details = { ...user.details, ...others }
      if (user.firstSteps === 'completeInformation') user.firstSteps = 'none'
      return accepted(undefined, '提交成功')
    },
  }
}
