import { ref } from 'vue'
import { showMessageBox } from '@/components/common/dialogs/boxes'

/**
 * Whether the account service has forgotten the sign-in. That one answer may be wrong, so nothing ends by itself: the
 * status bar lets the user sign in anew when it suits.
 */
export const isSignInUnknown = ref(false)

let notice: { close: () => void } | undefined

/** Tells the user once, and again only after the service has known the sign-in in between. */
export function setSignInUnknown(isUnknown: boolean) {
  if (isUnknown === isSignInUnknown.value) return
  isSignInUnknown.value = isUnknown
  notice?.close()
  notice = isUnknown
    ? showMessageBox({
        message:
          '登录已失效，行情和新打开的页面可能不再更新。方便时，请点击窗口左下方的“重新登录”。',
      })
    : undefined
}
