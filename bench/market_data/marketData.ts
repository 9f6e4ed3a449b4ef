/**
 * Press of "登 录" to the last of all market tables, with 100,000 shares, beside the time that the replies alone take;
 * and the longest task of the page meanwhile: npx tsx bench/market_data/marketData.ts
 */
import type { Page } from 'puppeteer-core'
import { marketGroups } from '@/app/plugins/fin/groups'
import { startBackend } from '@/backend'
import { TerminalClient } from '@/backend/testing/client'
import { startTerminal } from '@/test/support/terminal'
import { traceBetweenMarks } from './longestTask'

const RUNS = Number(process.argv[2] ?? 3)
const SHARES = Number(process.argv[3] ?? 100_000)

const backend = await startBackend({ securities: SHARES, clock: '10:30', date: 20261223 })

/** What the main process asks for, without anybody who reads it. */
async function timeReplies() {
  const client = new TerminalClient(backend.url)
  await client.signIn('13800000002', 'Terminal-2026')
  const started = performance.now()
  // The requests run side by side; one after another they would give the sum of their times.
  const replies = await Promise.all(
    marketGroups.flat().map((market) =>
      client.quote<{ data: { market_detail_prod_grp: unknown[] } }>('/quote/v1/market/detail', {
        finance_mic: market,
      }),
    ),
  )
  // The rows of the replies, summed over the markets, are the number of products that the page
  // must hold before `measure` ends its trace.
  const count = replies.reduce((sum, { data }) => sum + data.market_detail_prod_grp.length, 0)
  return { count, time: performance.now() - started }
}

/**
 * Runs in the page, so it may use nothing from this module. Listening in the capture phase sets
 * the mark before the button's own handlers begin.
 */
const markPress = () =>
  document
    .querySelector('[type="submit"]')!
    .addEventListener('click', () => performance.mark('press'), { capture: true })

async function measure(page: Page, signIn: () => Promise<unknown>, count: number) {
  await page.waitForSelector('[type="submit"]')
  // Requests of the sign-in page that are still under way would mix into the measured time.
  await page.waitForNetworkIdle()
  await page.evaluate(markPress)
  return traceBetweenMarks(page, async () => {
    await signIn()
    // The condition sets the mark itself at the poll that first finds the count: `mark` returns an
    // object, which counts as true. With a poll every 200 ms the mark can come that much late.
    await page.waitForFunction(
      (wanted) =>
        zuf.api.fin.cache.getAllProductList().length === wanted && performance.mark('loaded'),
      { polling: 200, timeout: 120_000 },
      count,
    )
  })
}

const site = { protocol: 'http' as const, host: '127.0.0.1', port: backend.port }
// One back end serves the runs, but each run starts a terminal of its own and stops it before the
// next.
for (let run = 0; run < RUNS; run++) {
  const replies = await timeReplies()
  const terminal = await startTerminal({ settings: { sites: { 4: site } } })
  const page = await terminal.page('index')
  const { time, pause } = await measure(page, terminal.signIn, replies.count)
  await terminal.stop()
  console.log(
    `${replies.count} securities after ${time.toFixed(0)} ms, the replies alone ${replies.time.toFixed(0)} ms; ` +
      `longest task ${pause.toFixed(0)} ms`,
  )
}
// The back end still listens in this process and would keep it alive.
process.exit()
