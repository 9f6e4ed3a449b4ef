/*
 * Mounts the phone's view in a given element and returns the handle by which the page controls it.
 * What the phone emits leaves the element as DOM events of the same names.
 */
import { createApp } from 'vue'
import '@/app_shell/elements/webview'
import type { Phone, Simulator } from '@/contract/services/applet'
import styles from './applet.css?inline'
import AppletPhone from './AppletPhone.vue'
import { createPhone } from './phone'

document.head.append(Object.assign(document.createElement('style'), { textContent: styles }))

/** Fills a `zuf-applet` with the phone, and starts the mini-program that `applet` names. */
export function mountSimulator(element: HTMLElement, applet: string, device?: Phone): Simulator {
  // The attribute is URI-encoded JSON; a malformed one throws before anything is started.
  const { path } = JSON.parse(decodeURIComponent(applet)) as { path: string }
  const phone = createPhone(path, (name, detail) =>
    element.dispatchEvent(new CustomEvent(name, { detail })),
  )
  const app = createApp(AppletPhone, { phone })
  app.mount(element)
  phone.setPhone(device)

  return {
    ...phone.methods,
    setPhone: phone.setPhone,
    unmount() {
      app.unmount()
      // The view goes first, then the phone stops its timers and closes the host.
      phone.close()
    },
  }
}
