/**
 * The page of one security in the real terminal: from the wish to its first bar drawn, beside what the server takes of
 * that; from a push to the pixels of its chart; subscriptions after 50 quick changes of security, and the heap after 200.
 */
import { setTimeout as wait } from 'node:timers/promises'
import type { Page } from 'puppeteer-core'
import { watchHeldCodes } from '@/test/support/heldCodes'
import { startTerminal } from '@/test/support/terminal'
import { median } from '../ratios'

const [DAYS, MINUTES, TICKS] = [6, -1, -3]
const PUSHES = 15
const periods = { minutes: MINUTES, ticks: TICKS, days: DAYS }

const sorted = (times: number[]) => times.toSorted((a, b) => a - b)
/**
 * Times of 210, 190 and 400 give "210 ms (190 to 400)".
 */
const text = (times: number[]) =>
  `${median(times).toFixed(0)} ms (${sorted(times)[0]!.toFixed(0)} to ${Math.max(...times).toFixed(0)})`

interface Wish {
  stock: object
  period: number
}

const show = (page: Page, wish: Wish) =>
  page.evaluate(({ stock: currentStock, period: currentType }) => {
    const params = { currentStock, currentType }
    return zuf.api.platform.publish('vyr/main/tab/create', { code: '10100', params })
  }, wish)

/** The time from the wish to the chart drawn, and how much of it the server took for the bars. */
async function timeOpening(page: Page, wish: Wish) {
  // Requests of earlier openings are cleared, or the search for the bars' request below would find
  // one of those.
  const begun = await page.evaluate(() => {
    performance.clearResourceTimings()
    return performance.now()
  })
  await show(page, wish)
  const drawn = await page.waitForFunction(
    (name: string) => {
      // The title must already name the wished security, as the canvas of the one before may still
      // be visible.
      const title = document.querySelector('.quote-page .stock-title')?.textContent
      const canvas = [...document.querySelectorAll<HTMLElement>('.chart-wrap canvas')].some(
        (each) => each.checkVisibility({ opacityProperty: true }),
      )
      // Yields the page's time at the first frame that fits, which counts as true and ends the
      // wait. The trip back to this program thus adds nothing.
      return title?.includes(name) && canvas && performance.now()
    },
    { polling: 'raf' },
    (wish.stock as { prod_name: string }).prod_name,
  )
  const served = await page.evaluate(() => {
    // Takes the first request for bars since the clearing; an opening without one counts 0.
    const [bars] = performance
      .getEntriesByType('resource')
      .filter(({ name }) => name.includes('/quote/v1/kline')) as PerformanceResourceTiming[]
    return bars ? bars.responseEnd - bars.startTime : 0
  })
  return { whole: ((await drawn.jsonValue()) as number) - begun, served }
}

/** The times from the arrival of a push to the end of the frame in which the chart is drawn. */
async function timePushes(page: Page) {
  // The page's own code opened the sockets and hands out no reference, so the browser is asked for
  // the objects with this prototype.
  const prototype = await page.evaluateHandle(() => WebSocket.prototype)
  const sockets = await page.queryObjects(prototype)
  return page.evaluate(
    async (open, count) => {
      const times: number[] = []
      const end = new AbortController()
      // 0 means that no push is waiting. A later push replaces an earlier one: with arrivals at
      // 100 and 130 and the frame over at 146, the time is 16 ms.
      let arrived = 0
      for (const socket of open as WebSocket[])
        socket.addEventListener('message', (event) => (arrived = event.timeStamp), {
          signal: end.signal,
        })

      /** A chart begins its picture with one of these steps. */
      const pen = CanvasRenderingContext2D.prototype as unknown as Record<string, Function>
      const steps = { clearRect: pen.clearRect!, drawImage: pen.drawImage! }
      // A message posted while the chart is drawn arrives as a task of its own, after the drawing
      // code has returned.
      const frameEnd = new MessageChannel()
      const enough = new Promise<void>((resolve) => {
        frameEnd.port1.addEventListener('message', ({ data }) => {
          times.push(performance.now() - (data as number))
          if (times.length === count) resolve()
        })
        // A port with a listener from `addEventListener` delivers nothing until it is started.
        frameEnd.port1.start()
      })
      for (const [name, step] of Object.entries(steps)) {
        // A plain function, since `this` must be the context that is drawn on. The original step
        // still runs, so the picture stays the same.
        pen[name] = function (this: CanvasRenderingContext2D, ...parts: unknown[]) {
          if (arrived && this.canvas.closest('.chart-wrap')) {
            frameEnd.port2.postMessage(arrived)
            // Without this reset, a picture that takes several such steps would count the same
            // push several times.
            arrived = 0
          }
          return step.apply(this, parts)
        }
      }
      await enough
      // The original steps go back and the listeners leave the sockets, so that the next period is
      // not measured through the wrappers of this one.
      Object.assign(pen, steps)
      end.abort()
      return times
    },
    sockets,
    PUSHES,
  )
}

async function heap(page: Page) {
  await wait(2_000)
  const client = await page.createCDPSession()
  // Collecting first leaves what is still reachable, so that the two figures compare what the page
  // holds and not its garbage.
  await client.send('HeapProfiler.collectGarbage')
  return (await page.metrics()).JSHeapUsedSize! / 1e6
}

const terminal = await startTerminal()
const page = await terminal.signIn()
await page.setViewport({ width: 1440, height: 860 })
await page.waitForFunction(() => zuf.api.fin.cache.getProductList(['XSHE']).length)
// The tables of all markets come first.
await wait(10_000)
const stocks = await page.evaluate(() =>
  zuf.api.fin.cache.getProductList(['XSHE.ESA.M']).slice(0, 250),
)
/**
 * Runs on through all parts: 1 + 10 + 3 + 50 + 200 openings are 264, so with 250 stocks the last
 * 14 repeat the first ones.
 */
let next = 0
const another = (period: number): Wish => ({ stock: stocks[next++ % stocks.length]!, period })

/**
 * Kept apart from the later ones, as it also bears what the page does just once.
 */
const first = await timeOpening(page, another(DAYS))
const later: Awaited<ReturnType<typeof timeOpening>>[] = []
for (let run = 0; run < 10; run++) {
  await wait(500)
  later.push(await timeOpening(page, another(DAYS)))
}
console.log(`first page, to its first bar drawn: ${first.whole.toFixed(0)} ms`)
console.log(`another security: ${text(later.map(({ whole }) => whole))}`)
console.log('  of these to see whether a further wish follows: 200 ms')
console.log(`  of these for the bars' request: ${text(later.map(({ served }) => served))}`)

for (const [name, period] of Object.entries(periods)) {
  await timeOpening(page, another(period))
  console.log(`push to pixel, ${name}: ${text(await timePushes(page))}`)
}

async function change(times: number) {
  for (let i = 0; i < times; i++) {
    await show(page, another([DAYS, MINUTES, TICKS][i % 3]!))
    // A little longer than the 200 ms in which a further wish is awaited, so that one change does
    // not swallow the one before.
    await wait(220)
  }
}
/**
 * The watch begins before the changes, so that it sees their subscriptions, and stops before the
 * heap is measured.
 */
const { held, asked, stop } = await watchHeldCodes(page)
await change(50)
await wait(2_000)
/**
 * Codes whose count is back at 0 have been given up and are left out.
 */
const counts = Object.values(held()).filter((count) => count > 0)
console.log(`after 50 quick changes: ${asked.size} codes asked for, held now: ${counts.join(', ')}`)
await stop()
const before = await heap(page)
await change(200)
console.log(
  `heap: ${before.toFixed(1)} MB, after 200 changes more ${(await heap(page)).toFixed(1)} MB`,
)
process.exit((await terminal.stop()) ?? 0)
