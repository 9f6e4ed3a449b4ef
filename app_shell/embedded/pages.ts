import type { WebviewElement } from '../elements/webview'
import { within } from '../utils/timing'

/** The pages of our own servers that tabs show, each with the functions it offers to the terminal. */

export const isWebview = (element: Element): element is WebviewElement =>
  element.localName === 'zuf-webview'

/** Any other scheme could run in this very page, which reaches every service. */
export const isPageAddress = (address: string) =>
  URL.canParse(address) && /^(https?|blob):$/.test(new URL(address).protocol)

const shownPages = () => [...document.querySelectorAll('.main-tab-content')].filter(isWebview)

export const isDisplayed = (page: Element) =>
  page.parentElement !== null && getComputedStyle(page.parentElement).display !== 'none'

/** Arguments travel as literals: a text arrives exactly as it is here. */
export function callPage(
  page: WebviewElement,
  name: string,
  ...values: (string | number | undefined)[]
) {
  const literals = values.map((value) => JSON.stringify(value ?? 'undefined')).join(', ')
  const call = `window.${name}?.(${literals})`
  if (!page.isSealed) page.executeJavaScript(call).catch(() => undefined)
  else if (name === 'nativeActions') page.askToRun(call)
}

/** Only the page that the user looks at hears of changes. */
function callVisiblePage(name: string, ...values: (string | undefined)[]) {
  const page = shownPages().find(isDisplayed)
  if (page) callPage(page, name, ...values)
}

const skinNames: Partial<Record<string, string>> = {
  white: 'White',
  black: 'Black',
  light: 'Light',
  dark: 'Dark',
  blue: 'Dark',
}

export const skinNameOf = (skin: string) => skinNames[skin] ?? skin

export function changeThirdTheme(skin: string) {
  for (const page of shownPages()) callPage(page, 'nativeActions', 'themeType', skinNameOf(skin))
}

export function changeThirdFontSize(level: number) {
  for (const page of shownPages()) callPage(page, 'nativeActions', 'fontSize', 10 + 2 * level)
}

export function changeThirdRiseColor(color: string) {
  for (const page of shownPages()) callPage(page, 'nativeActions', 'riseColor', color)
}

/** A page that comes later has not heard what all were told. */
export const onEachLoadedPage = (tell: () => void) =>
  document.addEventListener('load', ({ target }) => isWebview(target as Element) && tell(), true)

export const favoriteEventToHomePage = () => callVisiblePage('FavoriteOperationCallback')

export const optionalEventToHomePage = (type: string, group?: string) =>
  callVisiblePage('individualOperationCallback', type, group)

export const quoteEventToHomePage = (record: object) =>
  callVisiblePage('quoteDataCallback', JSON.stringify(record))

export const marketQuoteEventToHomePage = (record: object) =>
  callVisiblePage('marketQuoteDataCallback', JSON.stringify(record))

/** A page that is stuck must not keep others waiting. */
const PATIENCE = 500

/** Where the reader of a page has come to; the address that it was given when it still loads, does not say, or has failed. */
export async function readerAddress(page: WebviewElement): Promise<string> {
  if (page.isSealed || page.isOnItsWay) return page.src
  const asked = page.executeJavaScript('location.href')
  const address = await within(PATIENCE, asked).catch(() => undefined)
  return typeof address === 'string' && isPageAddress(address) ? address : page.src
}

/** Runs in the page. Another fragment alone does not make it load. */
function go(address: string, how: 'assign' | 'replace') {
  const withoutFragment = ({ href }: URL | Location) => href.split('#')[0]
  const isHere = withoutFragment(new URL(address)) === withoutFragment(location)
  location[how](address)
  if (isHere) location.reload()
}

/** Loads an address into an open page. With "assign", the way back leads to what the reader leaves. */
export function loadInto(page: WebviewElement, address: string, how: 'assign' | 'replace') {
  if (page.isSealed || page.isDead) page.src = address
  else void page.executeJavaScript(`(${go})(${JSON.stringify(address)}, "${how}")`)
}

const refreshPage = async (page: WebviewElement, skin: string) =>
  loadInto(page, setThemeTypeParam(await readerAddress(page), skin), 'replace')

/** Loads the pages in view again under another skin, each where its reader has come to. */
export function refreshUrl(skin: string) {
  const name = skin === 'blue' ? 'Dark' : skin
  for (const page of shownPages().filter(isDisplayed)) void refreshPage(page, name)
}

/** Leads every page in view one step back. @public */
export function backhUrl(filter: (page: Element) => boolean = () => true) {
  for (const page of shownPages()) if (isDisplayed(page) && filter(page)) void page.goBack()
}

/** The query of an address, and that of a route behind its "#". */
const QUERIES = /(?<=^[^#?]*\?|#\/[^?]*\?)[^#]*/g

/**
 * Puts the skin into the queries of an address; all else stays as it is written. A second "?" belongs to the return
 * address in `to`.
 */
export const setThemeTypeParam = (address: string, skin: string) =>
  address.replace(QUERIES, (query) => {
    const [own = '', ...returnQuery] = query.split('?')
    const others = own
      .split('&')
      .filter((parameter) => parameter && !parameter.startsWith('themeType='))
      .map((parameter) => parameter.replace(/^theme=.*/s, `theme=${skin.toLowerCase()}`))
    return [[`themeType=${skin}`, ...others].join('&'), ...returnQuery].join('?')
  })

/** @public */
export const isSameOrigin = (address: string) =>
  address.startsWith(location.origin) || address.startsWith('/')

/** The whole address of what a page asks to open; what cannot be resolved stays as it is. */
export function resolveRelativeUrl(currentHref: string, toOpen: string): string {
  const [current, target] = [currentHref?.trim(), toOpen?.trim()]
  if (!current) throw new Error('currentHref must be a non-empty string')
  if (!target) throw new Error('toOpen must be a non-empty string')
  return URL.canParse(target, current) ? new URL(target, current).href : target
}
