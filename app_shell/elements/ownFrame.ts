import type { GuestEvent } from '@/contract/services/runtime'

/** The window of a frame that shows a page of this page's own origin. That is no guest: the shell does not see it. */
export function ownWindowOf({ contentDocument }: HTMLIFrameElement) {
  return contentDocument?.URL === 'about:blank' ? null : (contentDocument?.defaultView ?? null)
}

/** Tells of such pages what the shell tells of guests. */
export function followOwnPages(frame: HTMLIFrameElement, report: (event: GuestEvent) => void) {
  frame.addEventListener('load', () => {
    const shown = ownWindowOf(frame)?.document
    if (!shown) return
    let { title } = shown
    report({ type: 'loaded', url: shown.URL, title })
    if (!shown.head) return
    new MutationObserver(() => {
      if (shown.title !== title) report({ type: 'title', title: (title = shown.title) })
    }).observe(shown.head, { subtree: true, childList: true, characterData: true })
  })
}
