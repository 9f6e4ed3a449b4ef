/**
 * Live quotes in a page, against the local back end: main-thread time a second at some 1,000 pushes a second on 200
 * codes, beside a page that only parses the same frames; and the heap after 1,000 changes of what is subscribed.
 */
import { setTimeout as wait } from 'node:timers/promises'
import type { Page } from 'puppeteer-core'
import { startBackend } from '@/backend'
import { TerminalClient } from '@/backend/testing/client'
import type { FieldsTable } from '@/contract/server'
import { median } from '../ratios'
import { metersOf } from '../support/meters'
import { withOwnPage } from '../support/ownPage'
import type { bench as PageBench } from './quotesPage'

/**
 * The page's script puts `bench` on its global object. This declaration gives types to the
 * functions that are sent there; the name has no value in this process.
 */
declare const bench: typeof PageBench

const SECONDS = 5
const ROUNDS = 5
/** Each quote changes every three market seconds. */
const SPEED = 15

/** Milliseconds that the main thread computes in a second, and how many pushes come meanwhile. */
async function perSecond(page: Page) {
  const { timeOf } = await metersOf(page)
  // Two seconds let the start settle. Taking the pushes then sets the counter to zero, so that
  // pushes and time cover the same five seconds: 5,000 pushes in them make 1,000 a second.
  await wait(2_000)
  await page.evaluate(() => bench.takePushes())
  const time = await timeOf(() => wait(SECONDS * 1_000))
  const pushes = await page.evaluate(() => bench.takePushes())
  return { pushes: pushes / SECONDS, time: time / SECONDS }
}

async function heap(page: Page) {
  await wait(2_000)
  const meters = await metersOf(page)
  return `${(await meters.heap()).toFixed(1)} MB`
}

const backend = await startBackend({ clock: '10:00', date: 20261223, speed: SPEED })
const client = new TerminalClient(backend.url)
await client.signIn(backend.accounts[0]!.loginName, backend.accounts[0]!.password)
const { data } = await client.quote<{ data: { sort: FieldsTable } }>('/quote/v1/sort', {
  en_hq_type_code: 'XSHG.ESA.M',
  sort_field_name: 'business_balance',
  sort_type: 1,
  data_count: 1_000,
  fields: 'prod_code',
})
const codes = Object.keys(data.sort).filter((key) => key !== 'fields')
const servers = client.servers.serverlist.find(({ name }) => name === 'quote_mac2')!.value2!

await withOwnPage(new URL('quotes.html', import.meta.url), async (openPage) => {
  const shown = codes.slice(0, 200)
  const starts = {
    'live quotes': async (page: Page) => {
      // The login crosses as JSON text, the form in which `connect` makes it a global of the page.
      await page.evaluate((s, l) => bench.connect(s, l), servers, JSON.stringify(client.login))
      await page.evaluate((c) => bench.show(c), shown)
    },
    'parsing alone': (page: Page) =>
      page.evaluate((a, c) => bench.parseOnly(a, c), client.socketAddress, shown),
  }
  // One list for each kind of page, found by its place in `starts`; the loop and the rows below
  // rely on the same order.
  const rounds = Object.keys(starts).map(() => [] as Awaited<ReturnType<typeof perSecond>>[])
  for (let round = 0; round < ROUNDS; round++) {
    // The two kinds take turns within a round, so that a slow spell of the machine falls on both.
    // A fresh page each time starts with its counter at zero.
    for (const [i, start] of Object.values(starts).entries()) {
      const page = await openPage()
      await start(page)
      rounds[i]!.push(await perSecond(page))
      await page.close()
    }
  }
  // Of five rounds the median is the third in order. The plus turns the rounded text back into a
  // number for the table.
  const rows = Object.keys(starts).map((name, i) => [
    name,
    {
      'pushes a second': Math.round(median(rounds[i]!.map(({ pushes }) => pushes))),
      'main thread, ms a second': +median(rounds[i]!.map(({ time }) => time)).toFixed(1),
    },
  ])
  console.table(Object.fromEntries(rows))

  const page = await openPage()
  await starts['live quotes'](page)
  const scroll = (steps: number) => page.evaluate((c, n) => bench.scroll(c, 200, n), codes, steps)
  // The first 100 changes fill what is filled just once, so that the second figure shows growth by
  // the changes themselves. `scroll` stops its last board at the end, so neither figure is taken
  // with one running.
  await scroll(100)
  const before = await heap(page)
  await scroll(1_000)
  console.log(`heap after 100 changes of the codes ${before}, after 1,000 more ${await heap(page)}`)
}).finally(() => backend.close())
