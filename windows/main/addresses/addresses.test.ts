// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { isUnder } from '@/contract/hosts'

vi.mock('@/app_shell/zuf', () => ({
  zuf: fakeZuf({
    api: {
      user: {
        // The token "secret" and the id "7" are what the filled addresses below must, or must not,
        // contain.
        userInfo: async () =>
          JSON.stringify({
            access_token: 'secret',
            userInfo: { userId: '7', loginName: 'trader' },
          }),
      },
      client: { settings: { webDomains: ['maker.example', '127.0.0.1', 'localhost'] } },
      tool: { getVersion: async () => '1.2.3' },
      os: { getSystemInfo: () => ({ platform: 'linux' }) },
    },
  }),
}))
const { useRootStore } = await import('@/app_shell/store/root')
const { addressFrom } = await import('./fromShown')
const { getRequestedAddress, getTemplate } = await import('./pageAddress')
const { isSameResearch } = await import('./research')
const { getUrl } = await import('./template')

// A new store for each test, with a "Web" address that has a path and a "domain" address that is a
// bare origin. The theme "white" is what pages get as the skin "light".
beforeEach(() => {
  setActivePinia(createPinia())
  const serverlist = [
    { name: 'Web', value: 'https://web.example/site' },
    { name: 'domain', value: 'https://pages.example' },
  ]
  Object.assign(useRootStore(), { serverList: { serverlist, rsakey: '' }, theme: 'white' })
})

// A missing section takes its slash along: "/{$gilcode}/{$nodeid}" with only a code gives "/1.SH",
// not "/1.SH/". Names are trimmed, and one that is blank or unknown leaves an empty text.
it.each([
  [
    '{$webserver}/home?user={$userid}&skin={$skin}',
    {},
    'https://web.example/site/home?user=7&skin=light',
  ],
  ['/{$gilcode}/{$nodeid}?v={$app.version}', { gilcode: '1.SH' }, '/1.SH?v=1.2.3'],
  ['/{$gilcode}/{$nodeid}', { gilcode: '1.SH', nodeid: 'news' }, '/1.SH/news'],
  ['a{$ }b{$unknown}', {}, 'ab'],
])('fills %s', async (template, target, address) => {
  expect(await getTemplate(template, target)).toBe(address)
})

// The first three are filled, the others come back with their placeholders. A host from the
// settings covers its subdomains, as "news.maker.example" shows, whereas one from the server list
// covers neither a subdomain nor another port or scheme. Over plain http even the local names from
// the settings are refused. In the last address the host is "other.example", since what stands
// before the "@" is no part of it.
it.each([
  ['https://pages.example/?t={$user.token}', 'https://pages.example/?t=secret'],
  ['{$webserver}/?t={$user.token}', 'https://web.example/site/?t=secret'],
  ['https://news.maker.example/{$user.token}', 'https://news.maker.example/secret'],
  ...[
    'https://news.pages.example',
    'https://pages.example:8443',
    'http://pages.example',
    'http://127.0.0.1:9000',
    'http://foreign.localhost',
  ].map((origin) => [`${origin}/{$user.token}`, `${origin}/{$user.token}`]),
  ['https://other.example/?t={$user.token}', 'https://other.example/?t={$user.token}'],
  [
    'https://pages.example.other.net/{$user.token}',
    'https://pages.example.other.net/{$user.token}',
  ],
  ['https://{$user.token}.other.example/', 'https://{$user.token}.other.example/'],
  [
    'https://pages.example@other.example/{$userid}',
    'https://pages.example@other.example/{$userid}',
  ],
])('tells only our own sites who the user is: %s', async (asked, opened) => {
  expect(await getRequestedAddress(asked)).toBe(opened)
})

it('finds the host of an address, not its name elsewhere', () => {
  // An entry may be a bare host or a whole address; its capitals, scheme, port and path do not
  // matter.
  const hosts = ['example.com', 'https://Site.net:8080/path']
  const under = (address: string) => isUnder(address, hosts)
  expect(['http://example.com/a', 'https://a.example.com', 'http://site.net'].map(under)).toEqual([
    true,
    true,
    true,
  ])
  // None matches: a host in the query does not count, "myexample.com" has no dot before the name,
  // and a text without a scheme has no host.
  expect(
    ['http://x.org/?from=example.com', 'http://myexample.com', '', 'example.com'].map(under),
  ).toEqual([false, false, false, false])
})

it('appends parameters, and no second skin', () => {
  const skin = { themeType: 'light' }
  // Values are encoded by `encodeURIComponent`, so a space becomes "%20" and not "+".
  expect(getUrl('https://a/b', { ...skin, q: '一 二' })).toBe(
    'https://a/b?themeType=light&q=%E4%B8%80%20%E4%BA%8C',
  )
  expect(getUrl('https://a/b?c=1', skin)).toBe('https://a/b?c=1&themeType=light')
  // The address names a skin already, which leaves nothing to append.
  expect(getUrl('https://a/b?themeType=dark', skin)).toBe('https://a/b?themeType=dark')
  // Behind "#/" stands a route with a query of its own. The "?" before the "#" does not count for
  // it, so the first parameter there begins with "?".
  expect(getUrl('https://a/b?c=1#/news', skin)).toBe('https://a/b?c=1#/news?themeType=light')
  expect(getUrl('https://a/#/news?c=1', skin)).toBe('https://a/#/news?c=1&themeType=light')
  // A "#" without a slash names a section of the page: the parameters go before it, and its own
  // "?" is ignored.
  expect(getUrl('https://a/b#part?', skin)).toBe('https://a/b?themeType=light#part?')
})

// Only the part "thematic/JYF9/600000.SH" is compared, so another session, section or query makes
// no difference, but another code or kind does.
it.each([
  ['https://a/?t=new#/thematic/JYF9/600000.SH/news?x=1', true],
  ['https://a/?t=old#/thematic/JYF9/600519.SH', false],
  ['https://a/?t=old#/thematic/BONDF9/600000.SH', false],
])('tells whether %s is about the same security, whichever its section', (address, isSame) => {
  expect(isSameResearch('https://a/?t=old#/thematic/JYF9/600000.SH', address)).toBe(isSame)
})

// The closing slash of the page is dropped first, so "report/list" replaces "app" instead of going
// below it. Whole addresses are recognised in capitals too; an empty wish, or one without a page
// shown, stays as it is.
it.each([
  ['https://web.example/news/app/', 'report/list', 'https://web.example/news/report/list'],
  ['https://web.example/news/app', '/list?a=1', 'https://web.example/list?a=1'],
  ['https://web.example/news/', 'HTTP://other.example/a', 'HTTP://other.example/a'],
  ['https://web.example/news/', '', ''],
  [undefined, 'report/list', 'report/list'],
])('a page at %s that asks for "%s" gets "%s"', (shown, asked, address) => {
  expect(addressFrom(shown, asked)).toBe(address)
})
