import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { SYNC_DONE, SYNC_FAILED } from '@/contract/services/codeTable'
import { startTerminal, type Terminal } from '../support/terminal'

let terminal: Terminal
let page: Page
const sockets: string[] = []
const errors: string[] = []

async function start(home?: string) {
  terminal = await startTerminal({ variant: 'hq', home })
  await terminal.control('clock', { time: '20261225103000', speed: '1' })
  const session = await (await terminal.page('index')).createCDPSession()
  await session.send('Network.enable')
  session.on('Network.webSocketCreated', ({ url }) => sockets.push(new URL(url).pathname))
  page = await terminal.signIn()
  page.on('pageerror', (error) => errors.push(String(error)))
  await page.setViewport({ width: 1440, height: 860 })
  await page.waitForSelector('[role=tabpanel]', { visible: true })
}
beforeAll(() => start())
afterAll(() => terminal.stop())

const SHOWN = '[role=tabpanel]:not([style*=none])'
const texts = (selector: string) =>
  page.$$eval(selector, (all) => all.map((each) => (each as HTMLElement).innerText.trim()))
const WATCH_LIST = `${SHOWN} [aria-label=自选股]`
const rows = () => texts(`${WATCH_LIST} .grid-row`)
const rowOf = (name: string) => async () => (await rows()).find((row) => row.includes(name))
const selectTab = (title: string) => page.locator(`.tabbar-show-tab [title^="${title}"]`).click()

/** The market stands still from then on, so that the price stays. */
async function setPrice(price: string) {
  await terminal.control('clock', { speed: '0' })
  await terminal.control('price', { code: '600519.XSHG', price })
}

it('shows its own first watch list, live through the SDK alone', async () => {
  await expect.poll(rows).toHaveLength(6)
  await setPrice('1501.23')
  await expect.poll(rowOf('贵州茅台')).toContain('1501.23')
  await expect.poll(rowOf('腾讯控股')).toMatch(/\d+\.\d{3}/)
  expect(sockets.filter((path) => path.startsWith('/quote/'))).toEqual(['/quote/sdk'])
  await terminal.picture('hq-watch-list', page)
})

it('comes back after a lost socket, and begins a new day after its tables', async () => {
  const status = async () => (await texts('footer .network')).join()
  expect(await terminal.control('drop')).toEqual({ dropped: 1 })
  await expect.poll(status).not.toBe('已连接')
  await setPrice('1502.34')
  await expect.poll(rowOf('贵州茅台')).toContain('1502.34')
  await expect.poll(status).toBe('已连接')

  await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHE']).length)
  await terminal.control('security', { action: 'rename', code: '000333.XSHE', name: '美的新名' })
  const announced = await page.evaluateHandle(() => ({
    reset: new Promise((resolve) =>
      zuf.channel.subscribe('quote/marketReset', (markets) => {
        const products = zuf.api.fin.cache.getProductList(['XSHE.ESA.M'])
        resolve([markets, products.find(({ prod_code }) => prod_code === '000333')?.prod_name])
      }),
    ),
  }))
  await terminal.control('reset', { markets: 'XSHG,XSHE' })
  expect(await announced.evaluate(({ reset }) => reset)).toEqual([['XSHG', 'XSHE'], '美的新名'])
})

it('finds a share by its initials while the search service is silent, with a live order book', async () => {
  await terminal.control('trouble', { path: '/webservice/keyghost', kind: 'silence' })
  await page.locator('footer .network').click()
  await page.keyboard.type('gzmt')
  await page.waitForSelector('::-p-text(沪A)')
  await terminal.picture('hq-wizard', page)
  await page.keyboard.press('Enter')
  await expect
    .poll(() => texts('.quote-page .stock-title'))
    .toEqual([expect.stringContaining('贵州茅台')])

  await setPrice('1510')
  const book = await page.evaluate(async () => {
    const fields = 'prod_code,hq_type_code,bid_grp,offer_grp'
    const quotes = await zuf.api.fin.quote.getReal({ en_prod_code: '600519.XSHG', fields })
    const { bid_grp, offer_grp } = quotes['600519.XSHG']!
    const prices = (side: unknown) =>
      String(side)
        .split(',')
        .filter((_, i) => i % 4 === 0)
    return [...prices(offer_grp).slice(0, 5).reverse(), ...prices(bid_grp).slice(0, 5)]
  })
  expect(Number(book[5])).toBeCloseTo(1510, 0)
  await expect
    .poll(async () => (await texts('.quote-page')).join())
    .toMatch(new RegExp(book.map((price) => `[买卖].\\s+${price}\\s+\\d+`).join('[^]*?')))
  await terminal.picture('hq-quote-page', page)
  expect(await terminal.control('log', { path: '/webservice/keyghost' })).toEqual([])
})

it('lists the sectors of the local tree', async () => {
  await terminal.openView('10200')
  const node = (name: string) => `${SHOWN} .sectors [title="${name}"]`
  const firstRow = async () => (await texts(`${SHOWN} .grid-row`))[0]
  await page.locator(`${node('沪深')} .arrow`).click()
  for (const [name, first] of [
    ['沪深基金', /169101|519000/],
    ['全部B股', /[29]00\d{3}/],
  ] as const) {
    await page.locator(node(name)).click({ count: 2 })
    await expect.poll(firstRow).toMatch(first)
    await expect.poll(firstRow).toMatch(/\d\.\d\d/)
  }
  await terminal.picture('hq-sectors', page)
  const asked = JSON.stringify(await terminal.control('log', { path: '/report/' }))
  expect(asked).not.toContain('SectorTree')
})

const sync = () =>
  page.evaluate(async () => {
    const { serverlist } = JSON.parse((await zuf.api.storage.get('serverlist'))!) as {
      serverlist: { name: string; value: string }[]
    }
    const address = serverlist.find(({ name }) => name === 'File')!.value
    return zuf.api.pluginFin.codeTableQueries.initMarket(address, await zuf.api.fin.getToken())
  })

const known = () =>
  page.evaluate(async () => {
    const keys = ['600519.XSHG', '600036.XSHG', '609999.XSHG']
    const mappings = await zuf.api.fin.plate.getGilcodeByHscode(keys)
    return mappings.map(({ gilcode, prod_name }) => `${gilcode} ${prod_name}`)
  })

it('keeps the old rows and date after a sync that fails half-way; the next brings the change', async () => {
  const before = ['600519.SH 贵州茅台', '600036.SH 招商银行']
  expect(await known()).toEqual(before)
  expect(existsSync(join(terminal.home, 'data/basic_data.db'))).toBe(true)
  const members = await page.evaluate(() =>
    zuf.api.pluginFin.codeTableQueries.GetIndexConstituentStock('000300.XSHG'),
  )
  expect(members).toContainEqual({
    secuabbr: '贵州茅台',
    gilcode: '600519.SH',
    hsexchangecode: 'XSHG',
    tradingcode: '600519',
  })

  await terminal.control('security', { action: 'rename', code: '600519.XSHG', name: '茅台股份' })
  await terminal.control('security', { action: 'remove', code: '600036.XSHG' })
  await terminal.control('security', { action: 'add', code: '609999.XSHG', name: '新上市' })
  await terminal.control('security', { action: 'damage' })
  expect(await sync()).toBe(SYNC_FAILED)
  expect(await known()).toEqual(before)

  expect(await sync()).toBe(SYNC_DONE)
  expect(await known()).toEqual(['600519.SH 茅台股份', '609999.SH 新上市'])
  type Calls = { params: { FileDate: string[] } }[]
  const calls = await terminal.control<Calls>('log', { path: '/file/get' })
  const [first, failed, next] = calls.map(({ params }) => params.FileDate[2])
  expect([first, next]).toEqual(['1970-01-01', failed])
  expect(failed).not.toBe(first)
})

it('answers on the worker that no screen starts', async () => {
  const answer = await page.evaluate(
    () =>
      new Promise((resolve, reject) => {
        const worker = new Worker('/worker/k.js', { type: 'module' })
        worker.addEventListener('message', ({ data }) => resolve(data))
        worker.addEventListener('error', reject)
        const data = { fields: ['last_px'], '600519.XSHG': [1500] }
        worker.postMessage({ type: 'cal', id: 7, params: { data } })
      }),
  )
  expect(answer).toMatchObject({ id: 7, data: [{ show_prod_code: '600519', last_px: '1500.00' }] })
})

it('keeps a changed watch list over a restart, without the user-record service', async () => {
  await selectTab('首页')
  await page.locator(`${WATCH_LIST} .grid-row:last-child`).click()
  await page.keyboard.press('Delete')
  await expect.poll(rows).toHaveLength(5)
  expect(JSON.stringify(await terminal.control('log', { path: '/userrecords' }))).not.toMatch(
    /"(10003|220001|280201)"/,
  )
  await terminal.stop()
  await start(terminal.home)
  await selectTab('首页')
  await expect.poll(rows).toHaveLength(5)
  expect(errors).toEqual([])
})
