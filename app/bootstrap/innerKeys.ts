import type { GuestReport } from '../runtime/bridge/guestProtocol'

/** The first frame inside a page of the listed servers may hand keys to the keyboard wizard. */
export function passOnKeys(report: (news: GuestReport) => void) {
  addEventListener('message', ({ source, data }) => {
    if (!source || source !== window[0] || data?.type !== 'keyboardWizard') return
    const { eventKeyboard } = typeof data.data === 'string' ? JSON.parse(data.data) : data.data
    report({ type: 'key', eventKeyboard })
  })
}
