import { shallowRef } from 'vue'
import type { Authorities, FunctionData, LoginResult } from '@/contract/account'
import { fromJsonText } from '@/contract/kinds'
import { zuf } from '@/app_shell/zuf'

/** What the signed-in user may open; empty until `loadAuthorities` has answered. */
export const authorities = shallowRef<Authorities>({ menus: [], functionDatas: [], sceneMenus: [] })

let loading: Promise<Authorities> | undefined

let reading: Promise<LoginResult> | undefined

async function read() {
  const record = await zuf.api.user.userInfo()
  if (!record) throw new Error('Nobody has signed in')
  return fromJsonText(record)
}

/** The sign-in record as the main process holds it now. It is long: whoever asks at the same time shares it. */
export const readSignIn = () => (reading ??= read().finally(() => (reading = undefined)))

/** Reads the user's rights once for each sign-in. */
export const loadAuthorities = () => (loading ??= reloadAuthorities())
export const forgetAuthorities = () => void (loading = undefined)

export async function reloadAuthorities() {
  authorities.value = (await readSignIn()).authorities
  return authorities.value
}

export const findFunction = (fits: (candidate: FunctionData) => boolean) =>
  authorities.value.functionDatas.find(fits)
