import { showMessageBox } from '@/components/common/dialogs/boxes'

let hasMessage = false

/** Says that a window is full: once, however many tabs are asked for until the user has read it. */
export function refuseTab() {
  if (hasMessage) return
  hasMessage = true
  showMessageBox({
    message: '页签已达上限，可关闭任意页签后重新打开新页签',
    ok: () => (hasMessage = false),
  })
}
