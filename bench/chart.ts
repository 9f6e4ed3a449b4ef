/**
 * The chart engine beside two libraries, in one run: main-thread milliseconds for each frame drawn, at
 * one tick a frame and at one scroll step a frame. 5,000 bars, some 570 of them visible, with volume.
 * With --ticks: a push into twenty days of a currency beside one into a day.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { launch, type CDPSession, type Page } from 'puppeteer-core'
import { build, preview } from 'vite'
import { findEngine } from '@/shell/engine/find'
import type { bench as PageBench } from './chartPage'
import { median, report } from './ratios'

/**
 * This exists only in the page. Functions given to page.evaluate run there, so they can't reach
 * variables of this file and get their values as arguments.
 */
declare const bench: typeof PageBench

const here = fileURLToPath(new URL('.', import.meta.url))
/**
 * The slash at the end is cut off because imports bring their own after the "@".
 */
const root = fileURLToPath(new URL('..', import.meta.url)).replace(/\/$/, '')
const FRAMES = 240
const ROUNDS = 5
const LIBRARIES = ['lightweight-charts', 'klinecharts'] as const
/** Our chart as users fill it. */
const FILLED = ['toolbars', '50 drawings', '50 drawings, 5 overlays'] as const
const RANGES = ['500 in view', '5,000 in view'] as const
const CHARTS = ['devuzud', ...LIBRARIES, ...FILLED, ...RANGES] as const
const DAYS = ['1 day in view', '20 days in view'] as const
type Name = (typeof CHARTS | typeof DAYS)[number]

/** Processor time of the page's main thread, in ms: what others do on the machine doesn't count. */
async function mainThread(session: CDPSession): Promise<number> {
  // The metric is in seconds and counts up, so callers subtract two readings.
  const { metrics } = await session.send('Performance.getMetrics')
  return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
}

async function perFrame(page: Page, session: CDPSession, kind: 'tick' | 'scroll' | 'cursor') {
  const before = await mainThread(session)
  const frames = await page.evaluate((k, n) => bench.run(k, n), kind, FRAMES)
  // Divides by the number of frames that the page reports: 480 ms over 240 frames are 2 ms a
  // frame.
  return ((await mainThread(session)) - before) / frames
}

async function measure(page: Page, name: Name) {
  // A fresh page for each chart, so that none pays for what the one before has left behind.
  await page.reload()
  const session = await page.createCDPSession()
  // With threadTicks the metrics count the thread's processor time instead of time on the clock.
  // It has to be set before the first reading.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const start = await mainThread(session)
  await page.evaluate((n) => bench.open(n), name)
  const open = (await mainThread(session)) - start
  // These frames fall between two measurements: the first draw is already taken, and the ticks are
  // not yet counted.
  await page.evaluate(() => bench.run('scroll', 60))
  const visible = await page.evaluate(() => bench.visible())
  const tick = await perFrame(page, session, 'tick')
  // A view of all bars has nowhere to scroll to.
  const isRange = name.endsWith('in view')
  const scroll = isRange ? NaN : await perFrame(page, session, 'scroll')
  const cursor = isRange ? await perFrame(page, session, 'cursor') : NaN
  await session.detach()
  return { visible, open, tick, scroll, cursor }
}

/** All charts in turns, so that a busy moment of the machine meets each of them. */
async function compare(page: Page) {
  const rounds = new Map<Name, Awaited<ReturnType<typeof measure>>[]>()
  for (let round = 0; round < ROUNDS; round++) {
    for (const name of CHARTS)
      rounds.set(name, [...(rounds.get(name) ?? []), await measure(page, name)])
  }
  // With five rounds, the median is the third value in order, so one or two disturbed rounds can't
  // set the result alone.
  const middle = (name: Name, key: 'visible' | 'open' | 'tick' | 'scroll' | 'cursor') =>
    median(rounds.get(name)!.map((round) => round[key]))
  // NaN stays NaN through toFixed and the plus sign, so charts that don't scroll show it in their
  // column.
  const rows = CHARTS.map((name) => ({
    chart: name,
    'visible bars': middle(name, 'visible'),
    'first draw ms': +middle(name, 'open').toFixed(1),
    'tick ms/frame': +middle(name, 'tick').toFixed(2),
    'scroll ms/frame': +middle(name, 'scroll').toFixed(2),
  }))
  console.table(rows)
  for (const kind of ['tick', 'scroll'] as const) {
    const ours = middle('devuzud', kind)
    // Chosen anew for ticks and for scrolling, so the two ratios may be against different
    // libraries. Below 1 our chart takes less time: 0.3 ms beside 1 ms gives 0.30.
    const faster = Math.min(...LIBRARIES.map((name) => middle(name, kind)))
    report(`chart beside the faster library: ${kind}`, ours / faster, 0.37)
    for (const name of FILLED)
      console.log(
        `${kind} with ${name}: ${(middle(name, kind) / ours).toFixed(2)} of the bare chart`,
      )
  }
  for (const kind of ['cursor', 'tick'] as const) {
    // Relies on RANGES naming the smaller view first.
    const [few, many] = RANGES.map((name) => middle(name, kind))
    console.log(`${kind} with 5,000 bars in view: ${(many! / few!).toFixed(2)} of that with 500`)
  }
}

async function compareDays(page: Page) {
  const ratios: number[] = []
  for (let round = 0; round < ROUNDS; round++) {
    const [one, twenty] = [await measure(page, DAYS[0]), await measure(page, DAYS[1])]
    console.table([one, twenty], ['visible', 'open', 'tick'])
    // Both figures come from the same round, so a slow spell of the machine tends to weigh on both
    // sides of the ratio.
    ratios.push(twenty.tick / one.tick)
  }
  console.log(`a push into 20 days costs ${median(ratios).toFixed(2)} times one into a day`)
}

/** The first workbook, which loads the writer, is not counted. */
async function exporting(page: Page) {
  const session = await page.createCDPSession()
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const times: number[] = []
  for (const rows of [2_000, 2_000, 20_000]) {
    const start = await mainThread(session)
    await page.evaluate((count) => bench.export(count), rows)
    // The ratio below divides the third time by the second: 50 ms and then 500 ms give 10.0, which
    // is growth in step with the rows.
    times.push((await mainThread(session)) - start)
  }
  console.log(
    `ten times the rows take ${(times[2]! / times[1]!).toFixed(1)} times as long to export`,
  )
}

/** Heap after many charts came and went. */
async function memory(page: Page) {
  const heap = async () => {
    // Gives the page a moment to finish pending work before garbage is collected, so that the heap
    // shows what is really still held.
    await page.evaluate(() => new Promise((done) => setTimeout(done, 300)))
    const client = await page.createCDPSession()
    await client.send('HeapProfiler.collectGarbage')
    return (await page.metrics()).JSHeapUsedSize! / 1e6
  }
  // What is kept once from the first charts on belongs to the baseline. Growth over the next 1,000
  // then points to something that each chart leaves behind.
  await page.evaluate(() => bench.reopen(100))
  const before = await heap()
  await page.evaluate(() => bench.reopen(1000))
  return { before, after: await heap() }
}

async function measureBars(page: Page) {
  await compare(page)
  await exporting(page)
  // Drops what the comparisons and exports have left in the page's heap.
  await page.reload()
  const { before, after } = await memory(page)
  console.log(
    `heap after 100 charts ${before.toFixed(1)} MB, after 1,000 more ${after.toFixed(1)} MB`,
  )
}

const outDir = mkdtempSync(`${tmpdir()}/chart-bench-`)
/**
 * Shared by the build and the preview, so that the server finds the page in the folder it was
 * built into.
 */
const config = {
  root: here,
  configFile: false as const,
  logLevel: 'error' as const,
  plugins: [vue()],
  resolve: { alias: { '@': root } },
  build: { outDir, emptyOutDir: true, rolldownOptions: { input: `${here}chart.html` } },
}
await build(config)
/**
 * Port 0 lets the system choose a free one, so the address is read from the server afterwards.
 */
const server = await preview({ ...config, preview: { port: 0 } })
/**
 * Chromium won't start its sandbox as root. Windows has no getuid, hence the optional call.
 */
const browser = await launch({
  executablePath: findEngine(),
  args: process.getuid?.() === 0 ? ['--no-sandbox'] : [],
})
try {
  const page = await browser.newPage()
  await page.setViewport({ width: 1200, height: 600 })
  await page.goto(`${server.resolvedUrls!.local[0]}chart.html`)
  // Has to be awaited here, or the browser would be closed while it is still measuring.
  await (process.argv.includes('--ticks') ? compareDays : measureBars)(page)
} finally {
  await browser.close()
  await server.close()
  rmSync(outDir, { recursive: true, force: true })
}
