/**
 * The quote board beside the grid that a user would pick instead: 5,000 shares, 42 of them in sight, 20 columns. Main-
 * thread milliseconds a second while the shares in sight trade, and from a click on a header to the new order.
 *
 * With `--live-table`, beside the live table instead: 120 shares, all in sight. With `--rankings`, 400 cells of the
 * board beside the 405 of a ranking grid. With `--caps` and `--cny-options`, beside those whole screens with their
 * curves, whose every code is pushed twice a second; the board gets as many pushes.
 */
import type { Page } from 'puppeteer-core'
import { report } from '../ratios'
import { metersOf } from '../support/meters'
import { withOwnPage } from '../support/ownPage'
import type { bench as PageBench } from './boardPage'

declare const bench: typeof PageBench

const usual = {
  RATES: [1_000, 5_000],
  SHARES: 5_000,
  IN_SIGHT: 42,
  SECONDS: 2,
  ROUNDS: 5,
  otherHeight: 0,
}
/** The ratio to reach at each of the usual rates. */
const LIMITS = [0.29, 0.27]
const matches = {
  '--live-table': { ...usual, other: 'live table', SHARES: 120, IN_SIGHT: 120 },
  // Long enough for one refresh of the ranks. Each ranking has a title and nine rows.
  '--rankings': {
    ...usual,
    other: 'rankings',
    SHARES: 400,
    IN_SIGHT: 20,
    SECONDS: 8,
    ROUNDS: 2,
    otherHeight: 30 + 3 * 10 * 26,
  },
  '--caps': { ...usual, other: 'caps', SHARES: 250, RATES: [500] },
  '--cny-options': { ...usual, other: 'cny options', SHARES: 120, RATES: [250] },
} as const
const match = matches[process.argv[2] as keyof typeof matches] as
  (typeof matches)[keyof typeof matches] | undefined
const { RATES, SHARES, IN_SIGHT, SECONDS, ROUNDS, otherHeight } = match ?? usual
/** A header and the rows, and all columns side by side. */
const viewport = { width: 1720, height: 24 + IN_SIGHT * 26 }
const names = ['devuzud', match?.other ?? 'ag-grid-community'] as const

const trade = (page: Page, trades: number, seconds: number) =>
  page.evaluate((n, s, rows) => bench.trade(n, s, rows), trades, seconds, IN_SIGHT)

async function measure(page: Page, name: (typeof names)[number]) {
  await page.setViewport({
    ...viewport,
    height: (name !== 'devuzud' && otherHeight) || viewport.height,
  })
  await page.evaluate((chosen, rows) => bench.open(chosen, rows), name, SHARES)
  await trade(page, 1_000, 1)
  const { timeOf } = await metersOf(page)
  const results: Record<string, number> = {}
  for (const trades of RATES)
    results[`${trades} trades/s`] = (await timeOf(() => trade(page, trades, SECONDS))) / SECONDS
  // Neither table has a header that sorts.
  if (match) return results
  results['sort, main thread'] = await timeOf(async () => {
    results['sort, ms to the new order'] = await page.evaluate(() => bench.sort())
  })
  return results
}

await withOwnPage(new URL('board.html', import.meta.url), async (open) => {
  const page = await open()
  const results: Record<string, Record<string, number>> = {}
  for (let round = 0; round < ROUNDS; round++) {
    for (const name of names) {
      const least = (results[name] ??= {})
      // The least disturbed round says most about the board.
      for (const [what, time] of Object.entries(await measure(page, name)))
        least[what] = Math.min(least[what] ?? Infinity, Math.round(time))
    }
  }
  console.log(
    `${SHARES} shares, ${IN_SIGHT} in sight, 20 columns: milliseconds, a second where it trades`,
  )
  console.table(results)
  const [ours, other] = names.map((name) => results[name]!)
  if (!match)
    for (const [index, load] of RATES.map((trades) => `${trades} trades/s`).entries())
      report(`board beside AG Grid: ${load}`, ours![load]! / other![load]!, LIMITS[index]!)
})
