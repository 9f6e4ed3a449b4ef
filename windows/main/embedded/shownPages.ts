import type { WebviewElement } from '@/app_shell/elements/webview'

/** The element that shows the page of a tab. */
export const pageOf = (tabId: string) =>
  document.querySelector<WebviewElement>(`zuf-webview[data-tab-id="${CSS.escape(tabId)}"]`)

/** Runs in the page. Another fragment alone does not make it load. The way back leads to what the reader leaves. */
function returnTo(address: string) {
  const withoutFragment = ({ href }: URL | Location) => href.split('#')[0]
  const isHere = withoutFragment(new URL(address)) === withoutFragment(location)
  location.assign(address)
  if (isHere) location.reload()
}

/** Loads the page of a tab from its first address again, wherever the reader has gone from there. */
export function loadAgain(tabId: string, address: string) {
  const page = pageOf(tabId)
  if (page?.isSealed) page.src = address
  else void page?.executeJavaScript(`(${returnTo})(${JSON.stringify(address)})`)
}
