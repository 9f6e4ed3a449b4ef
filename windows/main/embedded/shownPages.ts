import type { WebviewElement } from '@/app_shell/elements/webview'
import { loadInto } from '@/app_shell/embedded/pages'

/** The element that shows the page of a tab. */
export const pageOf = (tabId: string) =>
  document.querySelector<WebviewElement>(`zuf-webview[data-tab-id="${CSS.escape(tabId)}"]`)

/** Loads the page of a tab from its first address again, wherever the reader has gone from there. */
export function loadAgain(tabId: string, address: string) {
  const page = pageOf(tabId)
  if (page) loadInto(page, address, 'assign')
}
