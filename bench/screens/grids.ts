/**
 * The grid of securities with order books in the real terminal: what sixteen live cells cost beside one, and the heap
 * after a hundred pages.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { startTerminal } from '@/test/support/terminal'
import { metersOf } from '../support/meters'

const SECONDS = 8
/** A page stands longer than the grid needs to show it. */
const PAGE_TIME = 500
const view = '[data-code="10105"]'

const terminal = await startTerminal()
const page = await terminal.signIn()
await page.setViewport({ width: 1920, height: 1080 })
await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHE']).length)
// The tables of all markets come first.
await wait(5_000)
const { timeOf, heap } = await metersOf(page)

/** The page's own time in each second, in ms. */
async function load() {
  await wait(3_000)
  return (await timeOf(() => wait(SECONDS * 1000))) / SECONDS
}

const list = (count: number) =>
  page.evaluate((length) => {
    type App = {
      config: { globalProperties: { $pinia: { state: { value: { quotes: object } } } } }
    }
    const { __vue_app__: app } = document.querySelector('#app') as Element & { __vue_app__: App }
    const items = zuf.api.fin.cache.getProductList(['XSHE.ESA.M']).slice(0, length)
    const multipleSharesData = { marketData: { items } }
    Object.assign(app.config.globalProperties.$pinia.state.value.quotes, { multipleSharesData })
    return zuf.api.platform.publish('vyr/main/tab/create', { code: '10105' })
  }, count)

async function heapAfter(pages: number) {
  for (let turn = 0; turn < pages; turn++) {
    await page.keyboard.press('PageDown')
    await wait(PAGE_TIME)
    // Answers that are still on their way would count as growth.
    await page.waitForNetworkIdle({ idleTime: 100 })
  }
  await wait(3_000)
  return (await heap()).toFixed(1)
}

await list(0)
const idle = await load()
await list(1)
await page.locator(`${view} label::-p-text(显示盘口)`).click()
await page.locator(`${view} button[title="图例"]`).click()
await page.locator(`${view} [aria-label="显示4行*4列"]`).click()
const one = (await load()) - idle
await list(160)
const all = (await load()) - idle
console.log(`beyond ${idle.toFixed(1)} ms a second without a list: one cell ${one.toFixed(1)} ms`)
console.log(`sixteen cells ${all.toFixed(1)} ms, ${(all / one).toFixed(1)} times one`)
// Quotes make garbage between its collection and the count.
await terminal.control('clock', { speed: '0' })
for (const pages of [20, 50, 50])
  console.log(`heap after ${pages} more pages ${await heapAfter(pages)} MB`)
process.exit((await terminal.stop()) ?? 0)
