import type { SessionUser } from '@/contract/account'
import { recordsIn } from '@/contract/kinds'
import { storage } from '@/app_shell/storage/pageStorage'
import { storageKeys } from '@/app_shell/storage/storageKeys'
import { zuf } from '@/app_shell/zuf'
import type { PasswordCredentials } from './signIn'

interface RememberedAccount {
  loginName: string
  /** In its protected form; "" when the user did not want it remembered. */
  password: string
}

/** Who has signed in on this computer, the latest first. */
export const rememberedAccounts = () =>
  recordsIn<RememberedAccount>(storage.get(storageKeys.loginUsers)).filter(
    ({ loginName }) => typeof loginName === 'string',
  )

const save = (accounts: RememberedAccount[]) => storage.set(storageKeys.loginUsers, accounts)

const others = (loginName: string) =>
  rememberedAccounts().filter((account) => account.loginName !== loginName)

/** "" when none is remembered, or when it cannot be read any more. */
export async function rememberedPassword(loginName: string): Promise<string> {
  const account = rememberedAccounts().find((each) => each.loginName === loginName)
  return account?.password ? zuf.api.tool.reveal(account.password).catch(() => '') : ''
}

export async function rememberAccount({ loginName, password }: PasswordCredentials) {
  const kept = password && (await zuf.api.tool.protect(password))
  save([{ loginName, password: kept }, ...others(loginName)])
}

export const forgetAccount = (loginName: string) => save(others(loginName))

const namesOf = ({ loginName, mobile, email }: SessionUser) => [loginName, mobile, email]

/** Whether an automatic sign-in would be this user's: it takes the latest account, and needs its password. */
export function wouldSignInAgain(user: SessionUser) {
  const [latest] = rememberedAccounts()
  return !!latest?.password && namesOf(user).includes(latest.loginName)
}

/** After a change of the mobile number or mail address: the old one signs in no more. */
export const renameRememberedAccount = (before: string | undefined, loginName: string) =>
  save(
    others(loginName).map((account) =>
      account.loginName === before ? { ...account, loginName } : account,
    ),
  )

/** After a change of the password, under whichever of the user's names it is remembered. */
export async function renewRememberedPassword(user: SessionUser, password: string) {
  const names = namesOf(user)
  const kept = await zuf.api.tool.protect(password)
  save(
    rememberedAccounts().map((account) =>
      account.password && names.includes(account.loginName)
        ? { ...account, password: kept }
        : account,
    ),
  )
}
