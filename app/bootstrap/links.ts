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

const MIDDLE = 1

/** By such a click the user asks for a new window, whatever the link says. */
const isForNewWindow = ({ button, ctrlKey, metaKey, shiftKey }: MouseEvent) =>
  button === MIDDLE || ctrlKey || metaKey || shiftKey

/** The address that sending a form asks for. */
function addressOf(form: HTMLFormElement, submitter: HTMLElement | null) {
  const action = submitter?.getAttribute('formaction') ?? form.getAttribute('action') ?? ''
  const address = new URL(action, document.baseURI)
  address.search = String(new URLSearchParams(new FormData(form, submitter) as never))
  return address.href
}

/** No tab can show a PDF. The page that has made one saves it, on the click that asked for it. */
async function saveIfPdf(href: string) {
  const made = await fetch(href)
    .then((answer) => answer.blob())
    .catch(() => undefined)
  if (made?.type !== 'application/pdf') return false
  // The page may have given its own address back by now.
  const copy = URL.createObjectURL(made)
  Object.assign(document.createElement('a'), { href: copy, download: '' }).click()
  URL.revokeObjectURL(copy)
  return true
}

/**
 * Turns every request of the page for a new window, by a call, a link or a form, into a call of `show`, so that
 * the application decides where the address shows.
 */
export function takeOverNewWindows(show: (url: string) => void) {
  function open(url: string) {
    if (url.startsWith('blob:')) void saveIfPdf(url).then((isSaved) => isSaved || show(url))
    else show(url)
  }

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
  function takeOver(event: MouseEvent) {
    const link = linkAt(event)
    if (!link || event.defaultPrevented || link.hasAttribute('download')) return
    if (link.protocol === 'javascript:') return
    if (isForNewWindow(event) || isNewWindow(targetOf(link))) follow(event, link)
  }
  addEventListener('click', takeOver)
  addEventListener('auxclick', (event) => event.button === MIDDLE && takeOver(event))

  // The engine would send the form in a new window, from where what is posted gets lost. Here it sees no held key.
  addEventListener('click', (event) => {
    const button = (event.target as Element).closest?.<HTMLButtonElement>('button, input')
    const isSent = button?.type === 'submit' && button.form && !event.defaultPrevented
    if (!isSent || !isForNewWindow(event)) return
    event.preventDefault()
    setTimeout(() => button.form?.requestSubmit(button))
  })

  /** Answers whether the form has gone to a new tab, and so is not to be sent here. */
  function sendAway(form: HTMLFormElement, submitter: HTMLElement | null) {
    if (!isNewWindow(targetOf(form))) return false
    // A tab is opened by an address alone, which has no room for what is posted: the answer shows here.
    const isPosted = /^post$/i.test(form.getAttribute('method') ?? '')
    if (isPosted) form.setAttribute('target', '_self')
    else open(addressOf(form, submitter))
    return !isPosted
  }

  addEventListener('submit', (event) => {
    if (!event.defaultPrevented && sendAway(event.target as HTMLFormElement, event.submitter))
      event.preventDefault()
  })

  // A form that a script sends has no event.
  const { submit } = HTMLFormElement.prototype
  HTMLFormElement.prototype.submit = function () {
    if (!sendAway(this, null)) submit.call(this)
  }
}

/**
 * All tabs of a window share one history. Where another one has moved since, the engine refuses a page the way back by
 * itself: `stepBack` then shows its earlier address. A page of another site is in no list that this one may see, and only
 * the engine leads back to it.
 */
export function keepWayBack(stepBack: () => void) {
  const { back, go } = history
  const help = ({ name }: DOMException) =>
    name === 'SecurityError' ? stepBack() : back.call(history)
  history.back = () => void navigation.back().committed?.catch(help)
  history.go = (delta) => (delta === -1 ? history.back() : go.call(history, delta))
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
