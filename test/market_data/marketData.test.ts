/*
 * Drives the whole terminal in a browser page against a back end whose connections, tokens and
 * replies the tests can disturb through `terminal.control`. A watcher set up before sign-in logs
 * the page's quote requests and keeps the set of codes it currently holds; the subscription tests
 * judge by these two. The tests share one page and run in order: the first leaves its codes
 * subscribed, and the second begins by relying on that. Other tests call the page's own `zuf`
 * interface and compare what comes back.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import type { useOptionalsStore } from '@/app_shell/store/optionals'
import { startBackend, type Backend } from '@/backend'
import type { WizardItem } from '@/contract/services/market'
import { watchRequests, type Request } from '../support/heldCodes'
import { startTerminal, type Terminal } from '../support/terminal'

let backend: Backend
let terminal: Terminal
let page: Page
/** What the page asks of the quote servers, and which codes it then has. */
const requests: Request[] = []
const held = new Set<string>()

const QUOTE = '10100'
const HOME = '10000'
/** Shares that no other view shows. */
const [viewed, ...others] = [
  '600637.XSHG',
  '600644.XSHG',
  '601208.XSHG',
  '000685.XSHE',
  '002611.XSHE',
]

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

// This file has a back end of its own: watch lists outlive a run of the usual one.
beforeAll(async () => {
  backend = await startBackend({ clock: '10:30', date: 20261223 })
  terminal = await startTerminal({ backend })
  page = await terminal.page('index')
  await page.setViewport({ width: 1366, height: 728 })
  await watchRequests(page, (request) => {
    requests.push(request)
    // Type 1 adds codes and any other type takes them away, so `held` follows the requests in the
    // order they were sent.
    for (const code of request.codes) held[request.type === 1 ? 'add' : 'delete'](code)
  })
  await terminal.signIn()
  // Only the Shanghai table is awaited here; a test that needs another market has to wait for it
  // itself.
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHG']).length > 0)
})
afterAll(async () => {
  await terminal.stop()
  await backend.close()
})

const openTab = (code: string, params?: object) =>
  page.evaluate((tab) => zuf.api.platform.publish('vyr/main/tab/create', tab), { code, params })

/** The requests that name some codes, each with those of them that it names. */
const requestsFor = (codes: string[]) =>
  requests
    .map((request) => request.codes.filter((code) => codes.includes(code)))
    .filter(({ length }) => length)

it('asks for codes once a market, and for nothing when a tab is left for a moment', async () => {
  // The two lists overlap in the middle two of the four codes. Neither call is awaited, so both
  // are made in the same turn of the page. The expected result is two requests, the first with
  // both Shanghai codes and the second with both Shenzhen codes, and no code named twice.
  await page.evaluate((data) => {
    void zuf.api.fin.subscribe({ data: data.slice(0, 3) }, () => {})
    void zuf.api.fin.subscribe({ data: data.slice(1) }, () => {})
  }, others)
  await expect.poll(() => requestsFor(others)).toEqual([others.slice(0, 2), others.slice(2)])

  const [prod_code, finance_mic] = viewed!.split('.')
  await openTab(QUOTE, { currentStock: { prod_code, finance_mic, hq_type_code: 'ESA.M' } })
  await expect.poll(() => requestsFor([viewed!])).toHaveLength(1)
  // Both tabs open at once: the moment is a second long, whatever the machine is doing.
  await Promise.all([openTab(HOME), openTab(QUOTE)])
  // Outlasts the one-second moment, so a delayed removal would have been sent by now. The count
  // staying at 1 rules out both a removal and a second subscription, as either would name the
  // code.
  await wait(1_500)
  expect(requestsFor([viewed!])).toHaveLength(1)

  // This time the tab stays away until the code is given up. Coming back must ask for it again,
  // which also leaves it held for the next test.
  await openTab(HOME)
  await expect.poll(() => held.has(viewed!)).toBe(false)
  await openTab(QUOTE)
  await expect.poll(() => held.has(viewed!)).toBe(true)
})

it('comes back with all its codes when a connection is lost', async () => {
  const codes = [viewed!, ...others]
  expect(codes.filter((code) => !held.has(code))).toEqual([])
  // Emptied before the drop, so that only requests sent afterwards can fill it again; clearing
  // later could wipe out codes already asked for anew.
  held.clear()
  await terminal.control('drop')
  await expect.poll(() => codes.filter((code) => !held.has(code))).toEqual([])
})

it('tells every view of a new market day, also when the market tables cannot be read anew', async () => {
  // Counts the chart requests the back end has logged. A rise after the reset shows that a view
  // has loaded its chart again.
  const charts = async () =>
    (await terminal.control<unknown[]>('log', { path: '/quote/v1/real_trend' })).length
  const before = await charts()
  // A handle keeps the array alive in the page, so each poll reads what has been heard up to then.
  // A plain `evaluate` would return a copy of the still empty list.
  const resets = await page.evaluateHandle(() => {
    const heard: string[] = []
    zuf.channel.subscribe('quote/marketReset', (markets) => heard.push(...markets))
    return heard
  })
  await terminal.control('trouble', { path: '/quote/v1/market/' })
  await terminal.control('reset', { markets: 'XSHG,BONDCFES' })
  await expect.poll(() => resets.jsonValue()).toEqual(['XSHG', 'BONDCFES'])
  await expect.poll(charts).toBeGreaterThan(before)
  await terminal.control('trouble')
  // The securities loaded earlier must still be there although their market could not be read
  // again.
  const securities = () => zuf.api.fin.cache.getProductList(['XSHG']).length
  expect(await page.evaluate(securities)).toBeGreaterThan(0)
})

it('has the options of Shanghai under their market', async () => {
  const options = () =>
    page.evaluate(() => {
      // Until the table has loaded, the optional chaining yields undefined and the poll simply
      // tries again.
      const { cache } = zuf.api.fin
      const [first] = cache.getProductList(['XSHO.O.ETF'])
      return [first?.finance_mic, cache.getMarketSummary('XSHO.O.ETF')?.px_precision]
    })
  await expect.poll(options).toEqual(['XSHO', 4])
})

it('ranks lists of any length across markets', async () => {
  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHE']).length > 0)
  const rank = (count: number) =>
    page.evaluate(async (wanted) => {
      const products = zuf.api.fin.cache.getProductList(['XSHG', 'XSHE']).slice(-wanted)
      const codes = products.map(({ prod_code, finance_mic }) => `${prod_code}.${finance_mic}`)
      const query = {
        en_prod_code: codes.join(),
        sort_field_name: 'prod_code',
        fields: 'prod_code',
      }
      const ranked = await zuf.api.fin.quote.sortCrossMarket(query)
      // `sort` reorders `codes` in place, but the query was joined before that, so the request
      // carries the table's order and not the expected answer.
      return { ranked: ranked.map(({ prod_code_all }) => prod_code_all), sorted: codes.sort() }
    }, count)
  // The long list must come back whole and in a single order, just like the short one.
  for (const count of [20, 2_000]) {
    const { ranked, sorted } = await rank(count)
    expect(ranked).toHaveLength(count)
    expect(ranked).toEqual(sorted)
  }
})

it('goes on when its token has run out', async () => {
  await terminal.control('expire')
  const names = await page.evaluate(async () => {
    const { plate } = zuf.api.fin
    // Both look-ups start together, so more than one request can meet the expired token at once.
    const found = await Promise.all(['600519.XSHG', '000333.XSHE'].map(plate.getSecurityByHsCode))
    return found.map(([security]) => security?.prod_name)
  })
  expect(names).toEqual(['贵州茅台', '美的集团'])
})

it('keeps the order of a watch list, and a security that one look-up has missed', async () => {
  const [before, after] = await page.evaluate(async () => {
    interface Root extends Element {
      __vue_app__: { config: { globalProperties: { $pinia: { _s: Map<string, unknown> } } } }
    }
    // Code run by `evaluate` cannot use this file's imports, so the store is taken from the
    // mounted app, through Pinia's internal map of stores by id.
    const { $pinia } = document.querySelector<Root>('#app')!.__vue_app__.config.globalProperties
    const lists = $pinia._s.get('optionals') as ReturnType<typeof useOptionalsStore>
    const read = async () => {
      await lists.getData()
      return lists.data.default!.items
    }
    const all = await read()
    const { plate } = zuf.api.fin
    const lookUp = plate.getSecurityBySecuid
    // Hides the second security from look-ups while the list is read and its last item moved to
    // the top. The original function must be back before the final read, or that item would be
    // missing for this reason alone.
    plate.getSecurityBySecuid = async (ids) =>
      (await lookUp(ids)).filter(({ secuid }) => secuid !== all[1]!.secuid)
    await read()
    await lists.moveTop({ items: [all.at(-1)!] })
    plate.getSecurityBySecuid = lookUp
    return [all, await read()].map((items) => items.map((item) => item.prod_code))
  })
  expect(before!.length).toBeGreaterThan(2)
  // With A, B, C before, C, A, B is expected: B keeps its place although the look-up did not
  // return it during the move.
  expect(after).toEqual([before!.at(-1), ...before!.slice(0, -1)])
})

// The inputs are a code, a full name, the initials of the name's pinyin, and the name of an entry
// that is no security, for which `shortcuts` is set. Only the first hit is checked, so the match
// also has to rank on top.
it.each([
  ['600519', '贵州茅台'],
  ['贵州茅台', '贵州茅台'],
  ['gzmt', '贵州茅台'],
  ['自选股监控', '自选股监控'],
])('finds by "%s" %s', async (inputKey, name) => {
  const found = await page.evaluate(
    (key) =>
      new Promise<WizardItem[]>((resolve) => {
        const query = { inputKey: key, count: 100, shortcuts: true, filterMarket: [] }
        zuf.api.fin.cache.getWizardData(query, resolve)
      }),
    inputKey,
  )
  expect(found[0]).toMatchObject({ prod_name: name })
})
