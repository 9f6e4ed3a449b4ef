import type { WebviewElement } from '@/app_shell/elements/webview'

/** The element that shows the page of a tab. */
export const pageOf = (tabId: string) =>
  document.querySelector<WebviewElement>(`zuf-webview[data-tab-id="${CSS.escape(tabId)}"]`)
