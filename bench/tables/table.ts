/**
 * The quote table beside the one that a user would pick instead: main-thread milliseconds a second
 * while cells change. Then 100,000 rows by wheel, keys and scrollbar: milliseconds a step, and the
 * number of row elements, which must not change.
 */
import type { Page } from 'puppeteer-core'
import { metersOf } from '../support/meters'
import { withOwnPage } from '../support/ownPage'
import type { bench as PageBench } from './tablePage'

declare const bench: typeof PageBench

const SECONDS = 2
const ROUNDS = 5
const STEPS = 30
/** 50 rows of 26 px below a header. */
const viewport = { width: 1600, height: 51 * 26 }

async function changing(page: Page, name: 'devuzud' | 'ag-grid-community', cells: number) {
  const { timeOf } = await metersOf(page)
  const rounds: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    await page.evaluate((chosen) => bench.open(chosen, 50), name)
    await page.evaluate((count) => bench.change(count, 1), cells)
    const run = () => page.evaluate((n, s) => bench.change(n, s), cells, SECONDS)
    rounds.push((await timeOf(run)) / SECONDS)
  }
  // The least disturbed round says most about the table.
  return Math.round(Math.min(...rounds))
}

async function scrolling(page: Page) {
  await page.evaluate(() => bench.open('devuzud', 100_000))
  await page.mouse.click(300, 300)
  const { timeOf } = await metersOf(page)
  const counts = new Set<number>()
  const steps: Record<string, (step: number) => Promise<unknown>> = {
    wheel: () => page.mouse.wheel({ deltaY: 100 }),
    keys: () => page.keyboard.press('PageDown'),
    scrollbar: (step) => page.mouse.move(viewport.width - 12, 40 + step * 35),
  }
  const results: Record<string, string> = {}
  for (const [name, act] of Object.entries(steps)) {
    if (name === 'scrollbar') {
      await page.mouse.move(viewport.width - 12, 45)
      await page.mouse.down()
    }
    const time = await timeOf(async () => {
      for (let step = 0; step < STEPS; step++) {
        await act(step)
        // The table takes one wheel step of each burst.
        await new Promise((resolve) => setTimeout(resolve, 110))
        counts.add(await page.evaluate(() => bench.rowElements()))
      }
    })
    results[name] = `${(time / STEPS).toFixed(1)} ms a step`
  }
  await page.mouse.up()
  return { ...results, 'row elements': [...counts].join(', ') }
}

await withOwnPage(new URL('table.html', import.meta.url), async (open) => {
  const page = await open()
  await page.setViewport(viewport)
  const results: Record<string, Record<string, number>> = {}
  for (const name of ['devuzud', 'ag-grid-community'] as const)
    results[name] = {
      '1,000 cells/s': await changing(page, name, 1000),
      '5,000 cells/s': await changing(page, name, 5000),
    }
  console.log('Main-thread ms a second, 50 rows by 20 columns')
  console.table(results)
  console.table(await scrolling(page))
})
