import type { Protocol } from 'devtools-protocol'
import type { Window } from '../page/window'

type Cookie = Protocol.Network.SetCookieRequest

/** What the attributes of a "Set-Cookie" header say. */
const attributes: Record<string, (value: string) => Partial<Cookie>> = {
  domain: (domain) => ({ domain }),
  path: (path) => ({ path }),
  expires: (date) => ({ expires: Date.parse(date) / 1000 }),
  secure: () => ({ secure: true }),
  httponly: () => ({ httpOnly: true }),
}

const split = (pair: string) => {
  const [, name = '', value = ''] = /^\s*([^=]*?)\s*(?:=\s*(.*?)\s*)?$/s.exec(pair) ?? []
  return [name, value] as const
}

function readCookie(url: string, header: string): Cookie {
  const [pair = '', ...rest] = header.split(';')
  const [name, value] = split(pair)
  const cookie: Cookie = { url, name, value }
  let age: string | undefined
  for (const [attribute, text] of rest.map(split)) {
    if (/^max-age$/i.test(attribute)) age = text
    Object.assign(cookie, attributes[attribute.toLowerCase()]?.(text))
  }
  // An age holds over a date.
  return age ? { ...cookie, expires: Date.now() / 1000 + Number(age) } : cookie
}

/** The cookies that all pages share, for requests of the main process. */
export function createCookies(windows: () => Window[]) {
  const session = () => windows()[0]?.page.session
  return {
    async readCookies(url: string) {
      const found = await session()?.send('Network.getCookies', { urls: [url] })
      // The nearest path comes first.
      const cookies = found?.cookies.sort((a, b) => b.path.length - a.path.length) ?? []
      return cookies.map(({ name, value }) => `${name}=${value}`).join('; ')
    },
    async writeCookies(url: string, headers: string[]) {
      for (const header of headers)
        await session()?.send('Network.setCookie', readCookie(url, header))
    },
  }
}
