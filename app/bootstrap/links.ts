/** Addresses of links that do nothing by themselves. */
const idle = new Set(['', '#', 'javascript:;', 'javascript:void(0)', 'javascript:void(0);'])

/**
 * Turns every request of the page for a new window, by a call or by a link, into a call of `open`, so that the
 * application decides where the address shows.
 */
export function takeOverNewWindows(open: (url: string) => void) {
  window.open = ((url?: string | URL) => {
    if (url) open(new URL(url, location.href).href)
    return {}
  }) as unknown as typeof window.open

  document.addEventListener(
    'click',
    (event) => {
      const link = (event.target as Element | null)?.closest?.('a')
      if (link?.getAttribute('target') !== '_blank') return
      event.preventDefault()
      event.stopPropagation()
      const address = link.getAttribute('href')?.trim() ?? ''
      if (!idle.has(address)) open(new URL(address, location.href).href)
    },
    true,
  )
}
