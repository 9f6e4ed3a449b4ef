/** Addresses of links that do nothing by themselves. */
const idle = new Set(['', '#', 'javascript:;', 'javascript:void(0)', 'javascript:void(0);'])

const linkAt = ({ target }: Event) => (target as Element | null)?.closest?.('a')

/** Where a link or a form shows its page: what it says itself, else what the document says for all. */
const targetOf = (element: Element) =>
  element.getAttribute('target') ??
  document.querySelector('base[target]')?.getAttribute('target') ??
  ''

const isFrameName = (name: string) =>
  name === window.name || !!document.querySelector(`:is(iframe, frame)[name="${CSS.escape(name)}"]`)

const isNewWindow = (target: string) =>
  !/^(|_self|_parent|_top)$/i.test(target) && !isFrameName(target)

/** The address that sending a form asks for. */
function addressOf(form: HTMLFormElement, submitter: HTMLElement | null) {
  const action = submitter?.getAttribute('formaction') ?? form.getAttribute('action') ?? ''
  const address = new URL(action, document.baseURI)
  address.search = String(new URLSearchParams(new FormData(form, submitter) as never))
  return address.href
}

/**
 * Turns every request of the page for a new window, by a call, a link or a form, into a call of `open`, so that
 * the application decides where the address shows.
 */
export function takeOverNewWindows(open: (url: string) => void) {
  window.open = ((url?: string | URL) => {
    if (url) open(new URL(url, document.baseURI).href)
    return {}
  }) as unknown as typeof window.open

  function follow(event: Event, link: Element) {
    event.preventDefault()
    const address = link.getAttribute('href')?.trim() ?? ''
    if (!idle.has(address)) open(new URL(address, document.baseURI).href)
  }

  document.addEventListener(
    'click',
    (event) => {
      const link = linkAt(event)
      if (link?.getAttribute('target') !== '_blank' || link.hasAttribute('download')) return
      event.stopPropagation()
      follow(event, link)
    },
    true,
  )

  // Any other link is the page's own business first.
  addEventListener('click', (event) => {
    const link = linkAt(event)
    if (!link || event.defaultPrevented || link.hasAttribute('download')) return
    if (link.protocol !== 'javascript:' && isNewWindow(targetOf(link))) follow(event, link)
  })

  addEventListener('submit', (event) => {
    const form = event.target as HTMLFormElement
    if (event.defaultPrevented || !isNewWindow(targetOf(form))) return
    // A tab is opened by an address alone, which has no room for what is posted: the answer shows here.
    if (/^post$/i.test(form.getAttribute('method') ?? ''))
      return form.setAttribute('target', '_self')
    event.preventDefault()
    open(addressOf(form, event.submitter))
  })
}

/** For a page in a tab the tab is the whole window: what would replace that replaces the page. */
export function stayInTab() {
  const redirect = (element?: Element | null) => {
    if (element && /^_(top|parent)$/i.test(targetOf(element)))
      element.setAttribute('target', '_self')
  }
  addEventListener('click', (event) => redirect(linkAt(event)), true)
  addEventListener('submit', ({ target }) => redirect(target as Element), true)
}
