import { shallowRef } from 'vue'
import type { Authorities, FunctionData, LoginResult } from '@/contract/account'
import { findSignIn } from '@/app_shell/network/signIn'

/** What the signed-in user may open; empty until `loadAuthorities` has answered. */
export const authorities = shallowRef<Authorities>({ menus: [], functionDatas: [], sceneMenus: [] })

let loading: Promise<Authorities> | undefined

/** The sign-in, for whoever cannot do without it. */
export async function readSignIn(): Promise<LoginResult> {
  const record = await findSignIn()
  if (!record) throw new Error('Nobody has signed in')
  return record
}

/** Reads the user's rights once for each sign-in. */
export const loadAuthorities = () => (loading ??= reloadAuthorities())
export const forgetAuthorities = () => void (loading = undefined)

export async function reloadAuthorities() {
  authorities.value = (await readSignIn()).authorities
  return authorities.value
}

export const findFunction = (fits: (candidate: FunctionData) => boolean) =>
  authorities.value.functionDatas.find(fits)

export const functionByCode = (code?: string) =>
  findFunction(({ functionCode }) => functionCode === code)
/** Finds a function by what opens it: the code of its view or dialog. */
export const functionByCommand = (command: string) =>
  findFunction(({ functionCmd }) => functionCmd === command)
