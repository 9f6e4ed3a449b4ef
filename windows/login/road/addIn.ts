import type { LoginResult } from '@/contract/account'
import { fromJsonText } from '@/contract/kinds'
import { useRootStore } from '@/app_shell/store/root'
import { zuf } from '@/app_shell/zuf'

interface AddInHost {
  chrome?: { webview?: { postMessage: (message: unknown) => void } }
}

/** The spreadsheet program whose add-in shows this page, if one does. */
export const tellAddIn = (message: object) =>
  (window as unknown as AddInHost).chrome?.webview?.postMessage(message)

export const closeAddInWindow = () => tellAddIn({ ActionName: 'CloseWindow' })

/** Hands the sign-in to the add-in, which goes on with it. */
export async function handOverToAddIn() {
  const held = await zuf.api.user.userInfo()
  const data: LoginResult | undefined = held ? fromJsonText(held) : undefined
  if (!data) return
  const now = Date.now()
  tellAddIn({
    loginStatus: 'logged_in',
    token: data.access_token,
    tokenExpiresAt: now + data.expires_in * 1000,
    timestamp: now,
    tokenType: 'com.vamo.app',
    app: 'excel',
    rsakey: useRootStore().serverList.rsakey,
    data,
  })
}
